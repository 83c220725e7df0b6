// Skins: the lamplighter in other colours and with something on the head. Capes, and what gear skins look like.
const { pic, body, bodyCalled, S, open, circle, ellipse, rect, plate, both, turned, mix } = require('art')(module);
const { K } = require('./bodies.js');
const lit = { light: [4, 6] };

const hair = color => ({ hair: color, hairLit: mix(color, '#FFFFFF', 0.35), hairDark: mix(color, '#1E1729', 0.3) });
const clothes = (coat, trim, trousers) => ({ cream: coat, red: trim, navy: trousers, navyDeep: mix(trousers, '#1E1729', 0.3) });
const ears = (a, color, inner, tall) => {
  for (const x of [-44, 54]) {
    a.solid(S(`${x - 34},-322! ${x - 22},${-330 - tall * 0.6} ${x + 2},${-330 - tall}! ${x + 24},${-330 - tall * 0.55} ${x + 34},-324!`), color, lit);
    a.fill(S(`${x - 15},-330! ${x + 2},${-330 - tall * 0.68}! ${x + 17},-330!`), inner);
  }
};
const flower = (a, x, y, r, color) => {
  for (let i = 0; i < 5; i++) a.solid(turned(ellipse(x, y - r, r * 0.66, r * 0.85), i * 72, x, y), color, { ink: 7, shade: [3, 3] });
  a.solid(circle(x, y, r * 0.45), K.gold, { ink: 0, shade: [2, 2] });
};

// name: colours, what is on the head. The highest tier is "gilded".
const skins = {
  straw: [{ ...hair('#5B4636'), ...clothes('#C9D89A', '#8A5A2E', '#6B7A4A') }, a => {
    a.solid(S('6,-404! 60,-356 122,-314 142,-286! 70,-278 -50,-278 -134,-288! -102,-320 -52,-360'), '#E3B565', { ...lit, dark: '#B98340' });
    for (const x of [-80, -24, 40, 100]) a.line(open(`6,-394 ${x * 0.6},-340 ${x},-288`), '#B98340', 4);
  }],
  frost: [{ ...hair('#DCE9F7'), ...clothes('#A9D4F5', '#F7FBFF', '#3F74B8') }, a => {
    a.solid(circle(-4, -398, 24), '#FFFFFF', { dark: '#B9CFE8' });
    a.solid(S('-104,-300! -76,-360 0,-386 78,-360 108,-300!'), '#4F93DB', lit);
    a.solid(rect(-112, -320, 228, 38, 18), '#FFFFFF', { dark: '#B9CFE8' });
  }],
  fox: [{ ...hair('#E8822E'), ...clothes('#FFF8E8', '#D8302A', '#C23A2E') }, a => {
    ears(a, '#E8822E', '#FFF0DC', 84);
    a.solid(S('-104,-330! -78,-306 -46,-326! -38,-280 -70,-240! -106,-280'), '#FFF8E8', { ink: 8, shade: [4, 4] });
    for (const x of [-92, -64]) a.line(open(`${x},-286 ${x + 7},-280 ${x + 14},-286`), '#D8302A', 5);
  }],
  shade: [{ ...hair('#2C2842'), ...clothes('#45405F', '#9A5CE0', '#2F2B48') }, a => {
    a.solid(S('-30,-214! 30,-208 98,-214! 76,-180 24,-164 -34,-172!'), '#45405F', { ink: 8, shade: [4, 4] });
    a.solid(S('-104,-312! 0,-322 106,-308! 110,-280! 0,-292 -106,-282!'), '#9A5CE0', { ink: 8, shade: [4, 4] });
    a.solid(rect(16, -322, 64, 34, 8), K.steel, { ink: 7, shade: [4, 4] });
  }],
  sun: [{ ...hair('#FBE9B0'), ...clothes('#F2B944', '#C8281E', '#8E1F2A') }, a => {
    a.solid(S('-62,-330! -78,-404! -32,-372! 8,-430! 46,-372! 92,-402! 78,-326! 8,-338'), '#FFD24A', lit);
    for (const x of [-38, 8, 54]) a.solid(circle(x, -356, x == 8 ? 13 : 8), '#E2384C', { ink: 5, shade: [2, 2] });
  }],
  blossom: [{ ...hair('#8A3F2E'), ...clothes('#FFD3DE', '#E0588A', '#8E4A72') }, a => {
    flower(a, -52, -318, 24, '#FF9FBE');
    flower(a, 6, -352, 18, '#FFF0F4');
    flower(a, 60, -338, 15, '#FF9FBE');
  }],
  cat: [{ ...hair('#55505E'), ...clothes('#F4EFE6', '#F0A030', '#3E3A48') }, a => {
    ears(a, '#55505E', '#F5A9B4', 62);
    for (const y of [-208, -196]) a.line(open(`-16,${y + (y + 202) / 2} 10,${y}`), K.ink, 4);
  }],
  ogre: [{ ...hair('#D8402A'), ...clothes('#F2C230', '#2A2438', '#2A2438') }, a => {
    for (const [x, lean] of [[-30, -26], [56, 26]]) a.solid(S(`${x - 19},-326! ${x - 14 + lean / 2},-372 ${x + lean},-412! ${x + 18 + lean / 2},-368 ${x + 19},-326!`), '#FFF3D0', lit);
  }],
  moon: [{ ...hair('#F3EEFF'), ...clothes('#3D3F8F', '#F7E27A', '#C9C4F0') }, a => {
    for (const [x, turn] of [[-26, -12], [44, 14]]) {
      a.solid(turned(ellipse(x, -398, 24, 68), turn, x, -334), '#F3EEFF', lit);
      a.fill(turned(ellipse(x, -396, 10, 46), turn, x, -334), '#F5B5CC');
    }
  }],
  moss: [{ ...hair('#4E8A48'), ...clothes('#EADFB8', '#E08A2E', '#6A4A32') }, a => {
    a.solid(S('14,-352! 22,-396 76,-408! 62,-366'), '#8FD060', { ink: 8, ...lit });
    a.solid(S('14,-352! -4,-386 -40,-390! -24,-360'), '#8FD060', { ink: 8, ...lit });
  }],
  toadstool: [{ ...hair('#4E8A48'), ...clothes('#FFF8E8', '#D8402A', '#9A7A52') }, a => {
    const cap = S('4,-412 92,-384 138,-300! 4,-288 -132,-300! -88,-384');
    a.solid(cap, '#DB3A30', lit);
    for (const [x, y, r] of [[-70, -338, 20], [0, -376, 22], [72, -340, 24], [6, -314, 12]]) a.fill(both(cap, circle(x, y, r)), K.white);
  }],
};

const { parts, motions } = bodyCalled('player');
for (const [name, [colors, headdress]] of Object.entries(skins)) {
  const palette = { ...K, ...colors };
  const dressed = part => a => {
    const usual = { ...K };
    Object.assign(K, palette);
    part.draw(a);
    if (part.name === 'Head') headdress(a);
    Object.assign(K, usual);
  };
  const own = parts.filter(part => part.name !== 'BrushTail').map(part => ({ ...part, draw: part.draw && dressed(part) }));
  body(`skin-${name}`, own, { motions, palette, skins: name === 'moss' ? {} : { gilded: { red: '#FFD24A', gold: '#FFFFFF' } } });
}

// Capes hang from 0,0, which is the middle of who wears them, and blow to the left.
const capes = { ginkgo: ['#F2C230', '#C98A1E'], maple: ['#D8402A', '#FFB060'], night: ['#3D3F8F', '#F7E27A'], crane: ['#FFF8E8', '#2A2438'] };
for (const [name, [color, trim]] of Object.entries(capes)) {
  const cloth = S('-10,-190! 34,-186! 40,-100 30,-26! -10,-40! -48,-14! -80,-40! -124,-24! -132,-56! -168,-58! -120,-116 -64,-170');
  const draw = a => {
    a.solid(cloth, color, lit);
    a.fill(both(cloth, S('-190,-84! -100,-66 50,-58! 50,0! -190,0!')), trim);
    for (const [x, y] of [[-96, -100], [-60, -136], [-52, -88], [-6, -110]]) a.fill(turned(rect(x - 7, y - 7, 14, 14, 2), 45, x, y), trim);
  };
  const idle = { time: 1.4, loop: true, poses: { 0: { Cloth: -2 }, 0.5: { Cloth: 7 } } };
  body(`cape-${name}`, [{ name: 'Cloth', parent: null, pivot: [0, -180], draw }], { motions: { idle } });
}

// A piece of night on paper, on which a look is shown
pic('closet-stage', [160, 240], [40, 40, 40, 40], a => {
  a.fill(plate(2, 2, 156, 236, 20), { lin: [0, 0, 0, 240], stops: [[0, '#1A1C44', 1], [1, '#343A7C', 1]] });
  a.line(plate(2, 2, 156, 236, 20), K.ink, 4);
  a.line(plate(10, 10, 140, 220, 18), K.gold, 2, { op: 0.6 });
});

for (const [name, color] of [['closet-title', '#FFE7A0'], ['closet-title-off', '#B9B2A6']])
  pic(name, [156, 156], null, a => a.fill(circle(78, 78, 76), color));
pic('closet-ring', [168, 168], null, a => a.line(circle(84, 84, 74), '#FFFFFF', 13));

pic('closet-tripod', [320, 260], null, a => {
  for (const x of [70, 160, 250]) a.solid(S(`${x - 18},180! ${x + 18},180! ${x + 10 + (x - 160) / 6},246! ${x - 10 + (x - 160) / 6},246!`), '#8A5A2E');
  a.solid(S('36,60! 284,60! 288,130 240,200 160,216 80,200 32,130'), '#C98A3A', lit);
  a.solid(ellipse(160, 58, 140, 36), '#E3B565', lit);
  a.solid(ellipse(160, 58, 114, 22), '#9A5CE0', { ink: 6, shade: 0, ...lit });
  a.solid(turned(rect(138, 124, 44, 44, 6), 45, 160, 146), K.gold, { ink: 7, shade: [4, 4] });
});

// Painted on white behind somebody who was promoted: the sun, a branch in blossom, and hills that run out in the paper
pic('promotion', [1080, 1000], null, a => {
  a.fill(circle(540, 430, 420), { rad: [540, 430, 420], stops: [[0.7, '#F9B28C', 0.5], [1, '#F9B28C', 0]] });
  a.fill(circle(540, 430, 318), { lin: [0, 112, 0, 748], stops: [[0, '#E2503E', 1], [1, '#FFC08A', 1]] });
  const cloud = (x, y, w) => {
    for (const [dx, dy, share] of [[0, 0, 1], [0.16, -24, 0.6], [-0.1, 24, 0.7]])
      a.fill(rect(x + w * dx - (w * share) / 2, y + dy - 14, w * share, 28, 14), '#FFFFFF', { op: 0.92 });
  };
  cloud(300, 320, 300);
  cloud(800, 520, 330);
  const hill = (points, color, top) => a.fill(S(points), { lin: [0, top, 0, 980], stops: [[0, color, 1], [0.55, color, 0.55], [1, color, 0]] });
  hill('20,985! 130,790 270,700 400,770 520,830 640,985!', '#A9B6E6', 700);
  hill('460,985! 600,800 760,680 900,760 1000,860 1060,985!', '#8E9BD6', 680);
  hill('60,985! 240,850 430,795 560,790 760,800 930,880 1020,985!', '#5A66AE', 790);
}, { pixels: 1 });

// Hangs in from the screen's edge, beyond which it goes on
pic('promotion-branch', [620, 300], null, a => {
  for (const [points, width] of [['620,-30! 420,40 320,110 200,120 110,180 40,186', 20], ['270,114! 220,64 160,50', 12], ['190,126! 170,190 120,242', 12]])
    a.line(open(points), '#4A3340', width);
  for (const [x, y, r] of [[46, 186, 24], [116, 176, 32], [162, 50, 26], [224, 72, 20], [122, 242, 28], [176, 188, 20], [290, 120, 34], [364, 76, 24]])
    flower(a, x, y, r, r > 25 ? '#FF9FBE' : '#FFD3DE');
}, { pixels: 1 });
