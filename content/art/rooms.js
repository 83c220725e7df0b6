// What the abysses, the time-limited dungeons and the old year's night are known by. Signs on the ground are white,
// spikes pale: the map gives them their colour.
const { pic, piece, S, open, polygon, circle, ellipse, rect, cut, turned, mix, INK } = require('art')(module);
const { view, features, glow, sides, times, rnd } = require('./travel');
const round = (radius, degrees) => [Math.sin((degrees * Math.PI) / 180) * radius, -Math.cos((degrees * Math.PI) / 180) * radius];

/* a sign on the ground, as large as the arena's seal */
piece('year-dial', a => {
  for (const [r, width] of [[500, 18], [380, 6]]) a.line(circle(0, 0, r), '#FFFFFF', width);
  times(12, i => a.fill(turned(i % 3 ? circle(0, -440, 20) : polygon('-18,-484 18,-484 10,-396 -10,-396'), i * 30, 0, 0), '#FFFFFF'));
  a.fill(turned(polygon('-26,0 0,-250 26,0 0,60'), -6, 0, 0), '#FFFFFF');
  a.fill(turned(polygon('-16,0 0,-370 16,0 0,80'), -1, 0, 0), '#FFFFFF', { op: 0.75 });
}, { pixels: 0.5 });

/* what stands around */
piece('spikes', a => {
  const spike = (x, height, width, lean, color) => {
    a.solid(polygon(`${x - width},4 ${x - width * 0.6 + lean * 0.5},${-height * 0.62} ${x + lean},${-height} ${x + width * 0.8 + lean * 0.4},${-height * 0.5} ${x + width},4`), color, { ink: 8, shade: [width * 0.7, 0], light: [5, 2] });
    a.line(open(`${x - width * 0.2},-8! ${x + lean * 0.8},${-height * 0.84}!`), '#FFFFFF', 4, { op: 0.6 });
  };
  spike(-54, 120, 30, -30, '#B8B2D8');
  spike(56, 146, 32, 26, '#B8B2D8');
  spike(0, 226, 42, 4, '#D6D2EE');
  spike(-26, 76, 22, -16, '#E4E0F6');
  spike(34, 62, 20, 12, '#E4E0F6');
});

piece('coin-heap', a => {
  const heap = S('-150,4 -128,-34 -84,-52 -50,-92 4,-112 48,-88 88,-54 130,-36 152,4 0,18');
  a.solid(heap, '#E8A83A', { shade: [18, 14], light: [6, 8] });
  const coin = (x, y, r, flat) => {
    a.solid(ellipse(x, y, r, r * flat), '#F7C95C', { ink: 4, shade: [3, 3], light: [2, 2] });
    a.fill(turned(rect(x - r * 0.24, y - r * 0.24 * flat, r * 0.48, r * 0.48 * flat), 0, x, y), '#A8621E');
  };
  for (const [x, y, r, flat] of [[-96, -30, 22, 0.7], [-40, -62, 24, 0.8], [12, -92, 22, 0.6], [58, -58, 24, 0.85], [104, -24, 21, 0.7], [-62, -12, 23, 0.6], [6, -36, 26, 0.8], [-8, 4, 22, 0.55], [56, -6, 23, 0.6], [-140, 10, 17, 0.6], [146, 12, 16, 0.55]])
    coin(x, y, r, flat);
});

piece('relic-shelf', a => {
  const wood = '#8A5648';
  a.solid(rect(-130, -250, 260, 254, 8), '#4E3040', { shade: [10, 0] });
  for (const x of [-138, 118]) a.solid(rect(x, -262, 22, 268, 5), wood, { ink: 7, shade: [6, 0], light: [4, 0] });
  const jar = (x, y, s, color) => {
    a.solid(S(`${x - 20 * s},${y}! ${x - 30 * s},${y - 32 * s} ${x - 12 * s},${y - 52 * s}! ${x + 12 * s},${y - 52 * s}! ${x + 30 * s},${y - 32 * s} ${x + 20 * s},${y}!`), color, { ink: 5, shade: [7, 3], light: [3, 3] });
    a.solid(rect(x - 14 * s, y - 62 * s, 28 * s, 12 * s, 4), color, { ink: 5, shade: 0 });
  };
  const scroll = (x, y) => {
    a.solid(circle(x, y, 13), '#F7E9CB', { ink: 4, shade: [4, 3] });
    a.line(circle(x, y, 5), '#B5412F', 3);
  };
  jar(-76, -176, 0.9, '#5C8FB8'), jar(0, -176, 1.05, '#C86A4A'), jar(74, -176, 0.85, '#8FAE6A');
  for (const [x, y] of [[-88, -106], [-60, -106], [-74, -130]]) scroll(x, y);
  jar(20, -92, 1, '#9A78C8');
  a.solid(polygon('62,-92 102,-92 98,-136 82,-150 66,-136'), '#F2B944', { ink: 5, shade: [6, 3], light: [3, 3] });
  jar(-70, -10, 0.98, '#D8A850'), jar(70, -10, 0.98, '#5C8FB8');
  for (const [x, y] of [[-14, -22], [14, -22], [0, -46]]) scroll(x, y);
  for (const y of [-266, -178, -94, -10]) a.solid(rect(-134, y, 268, 16, 4), wood, { ink: 6, shade: [0, 5], light: [0, 3] });
}, { pixels: 1 });

piece('war-banner', a => {
  a.solid(rect(-50, -318, 10, 322, 4), '#633B3C', { ink: 7, shade: [4, 0] });
  a.solid(rect(-54, -312, 98, 10, 4), '#633B3C', { ink: 7, shade: [0, 4] });
  a.solid(S('-38,-302! 38,-302! 42,-210 36,-130 44,-58! 4,-74! -36,-56! -40,-130 -34,-210'), '#D13822', { ink: 8, shade: [12, 6], light: [5, 0] });
  for (const y of [-286, -96]) a.line(open(`-36,${y}! 38,${y}!`), '#F2B944', 7);
  a.solid(circle(0, -196, 25), '#F7E9CB', { ink: 0, shade: 0 });
  a.fill(polygon('-9,-214 14,-202 -3,-196 -3,-178 -9,-178'), '#D13822');
});

piece('stair-step', a => {
  // one landing edge, 460 wide; they lie below each other
  a.solid(rect(-230, -30, 460, 44, 6), '#9A9CB8', { ink: 7, shade: [0, 16], light: [0, 5] });
  for (const x of [-140, -44, 60, 150]) a.line(open(`${x},-22! ${x + 4},10!`), INK, 3, { op: 0.35 });
}, { pixels: 1 });

/* the views of them on the screens */
const crystals = (a, color) =>
  sides(13, (x, y) => {
    const height = 120 + rnd() * 150, width = 22 + rnd() * 18;
    a.fill(polygon(`${x - width},${y + 60} ${x - width * 0.6},${y - height * 0.5} ${x + 4},${y - height} ${x + width * 0.8},${y - height * 0.4} ${x + width},${y + 60}`), color);
    a.line(open(`${x - width * 0.3},${y}! ${x + 2},${y - height * 0.86}!`), '#FFFFFF', 4, { op: 0.35 });
  });
const whirl = color => a => times(3, arm => a.line(open(times(20, i => round(84 + i * 15, arm * 120 + i * 17)).map(([x, y]) => `${520 + x},${170 + y * 0.6}`).join(' ')), color, 12, { op: 0.5 }));
const shelves = (a, color) => {
  a.fill(cut(rect(0, 0, 960, 480), circle(520, 180, 140)), '#54343E');
  a.line(circle(520, 180, 140), color, 20);
  for (const to of ['380,180! 660,180!', '520,40! 520,320!']) a.line(open(to), color, 8);
  a.fill(rect(0, 400, 960, 80), mix(color, '#C88A5A', 0.35));
  for (const [x, width] of [[0, 300], [690, 270]]) {
    a.fill(rect(x, 60, width, 420), color);
    for (const y of [160, 270, 380]) {
      times(6, i => {
        const at = x + 28 + i * (width / 6.4), size = 15 + rnd() * 9;
        glow(a, at, y - size, size * 2.4, '#FFD27A', 0.35);
        a.fill(S(`${at - size * 0.6},${y} ${at - size},${y - size} ${at - size * 0.4},${y - size * 2}! ${at + size * 0.4},${y - size * 2}! ${at + size},${y - size} ${at + size * 0.6},${y}`), ['#5C8FB8', '#C86A4A', '#9A78C8', '#D8A850'][i % 4]);
      });
      a.fill(rect(x - 6, y, width + 12, 13), mix(color, '#C88A5A', 0.5));
    }
  }
};
const coins = a =>
  [[120, 430, 230], [840, 440, 250], [480, 500, 330]].forEach(([x, y, width]) => {
    a.fill(ellipse(x, y, width, width * 0.42), '#C8802A');
    times(30, i => {
      const angle = rnd() * Math.PI, far = 0.3 + rnd() * 0.66, at = [x + Math.cos(angle) * width * far, y - Math.sin(angle) * width * 0.4 * far];
      a.fill(ellipse(at[0] + 1, at[1] + 4, 19, 13), '#8A4E1E');
      a.fill(ellipse(...at, 19, 13), i % 3 ? '#F2B944' : '#FFE08A');
    });
  });
const steps = (a, color) =>
  times(11, i => {
    const far = 1 - i / 11, width = 420 - far * 330, y = 150 + (i + 1) ** 1.45 * 10.4;
    a.fill(rect(520 - width, y, width * 2, 60), mix('#E8F0FF', color, 0.25 + i * 0.05));
    a.fill(rect(520 - width, y, width * 2, 5 + i * 0.6), '#FFFFFF', { op: 0.7 });
  });
const panes = a =>
  [[170, 250, -8], [800, 240, 9]].forEach(([x, y, lean]) => {
    a.fill(turned(ellipse(x, y, 104, 156), lean, x, y), '#F2B944');
    a.fill(turned(ellipse(x, y, 86, 138), lean, x, y), '#BFE8FA');
    a.fill(turned(polygon(`${x - 80},${y + 20} ${x + 30},${y - 110} ${x + 62},${y - 84} ${x - 66},${y + 62}`), lean, x, y), '#FFFFFF', { op: 0.6 });
    a.line(turned(open(`${x + 10},${y + 130}! ${x - 12},${y + 40}! ${x + 26},${y - 20}! ${x + 6},${y - 90}!`), lean, x, y), '#3A5C86', 5);
  });
const minuteToTwelve = a => {
  times(12, i => a.fill(turned(rect(517, 104, 6, i % 3 ? 9 : 17), i * 30, 520, 170), '#3A3E86'));
  for (const [length, width, degrees] of [[36, 9, -4], [54, 6, -2]]) a.line(open(`520,174! ${520 + round(length, degrees)[0]},${170 + round(length, degrees)[1]}!`), '#3A3E86', width);
};

view(pic, 'abyss', { sky: ['#0E0820', '#5A3AA8'], light: '#C8A8FF', land: '#1A1238', specks: '#D8C8FF', peaks: true, features: [whirl('#D8C0FF'), crystals] });
view(pic, 'rime', { sky: ['#2A4A8C', '#BFE0F8'], light: '#FFFFFF', land: '#4A78B0', specks: '#FFFFFF', peaks: true, features: [whirl('#FFFFFF'), crystals] });
view(pic, 'vault', { sky: ['#2A1828', '#8A5A50'], light: '#FFD98A', land: '#3A2030', specks: '#FFD98A', features: [shelves] });
view(pic, 'coins', { sky: ['#5A2C1E', '#F0B050'], light: '#FFF2BE', land: '#7A4420', specks: '#FFE9A8', features: [coins] });
view(pic, 'stair', { sky: ['#3A5CA8', '#D8ECFF'], light: '#FFFFFF', land: '#6A88B8', specks: '#FFFFFF', peaks: true, features: [features.gusts, steps] });
view(pic, 'mirror', { sky: ['#1E3A5E', '#9AD0E8'], light: '#E8FAFF', land: '#2A4A6E', specks: '#D8F4FF', peaks: true, features: [panes] });
view(pic, 'midnight', { sky: ['#0F1130', '#5A64C8'], light: '#FFF6DC', land: '#2A3270', specks: '#FFFFFF', peaks: true, features: [features.pines, minuteToTwelve] });
view(pic, 'fallen', { sky: ['#140A28', '#8A3A9A'], light: '#E8A0FF', land: '#241038', specks: '#E8B0FF', peaks: true, features: [crystals, features.gates] });
