// The Kiln Lord: a kiln that stood up. The stokehole is his mouth, and in his tongs he holds the bowl that he wants back.
const { body, piece, S, open, circle, ellipse, rect, both, moved, unite, mix, INK, DUSK } = require('art')(module);
const C = { clay: '#C8603C', brick: '#9A4030', lit: '#F0A070', iron: '#4C4870', ironLit: '#8C88B8', cream: '#F7E3C0', heat: ['#FFFBD8', '#FFC84E', '#EF6A2C'], top: 'blaze' };
const near = color => color,
  far = color => mix(color, DUSK, 0.24);
const glow = (a, shape, r = 90, dy = 0) => {
  const { x, y } = shape.position;
  a.fill(shape, { rad: [x, y + dy, r], stops: [[0, C.heat[0]], [0.45, C.heat[1]], [1, C.heat[2]]] });
};
const leg = (name, x, shade) => ({
  name,
  parent: 'Body',
  pivot: [x, -96],
  draw: a => {
    const shape = moved(S('-56,-120! 56,-120! 62,-60 50,-26! 66,2! -60,2! -52,-30 -64,-60'), x, 0);
    a.solid(shape, shade(C.brick), { light: [4, 5], shade: [9, 6] });
    a.fill(both(shape, moved(rect(-80, -34, 160, 14), x, 0)), mix(shade(C.brick), INK, 0.3));
  },
});
const dome = S('-206,-96! -224,-190 -206,-330 -140,-450 -66,-506! 66,-506! 140,-450 206,-330 224,-190 206,-96!');
const stokehole = S('-96,-140! -100,-220 -60,-270 14,-284 88,-270 128,-220 124,-140!');

// What comes out of the chimney, his and those of his relatives
const tops = {
  blaze: a => {
    const blaze = S('-70,-580! -104,-640 -92,-700 -112,-760! -60,-730 -44,-760 -30,-850! 14,-800 24,-760 56,-810! 76,-760 72,-730 108,-760! 104,-690 96,-630 70,-580!');
    a.under(blaze);
    glow(a, blaze, 170, 70);
    a.fill(S('-34,-580! -56,-640 -34,-690 -12,-750! 12,-700 30,-690 44,-640 34,-580!'), C.heat[0], { op: 0.85 });
  },
  cream: a => {
    for (const [y, w] of [[-606, 112], [-654, 90], [-700, 62]]) a.solid(S(`${-w},${y}! ${-w * 1.08},${y - 40} ${-w * 0.5},${y - 64} ${w * 0.6},${y - 58} ${w * 1.1},${y - 26} ${w * 0.8},${y + 10} 0,${y + 18}`), '#FFF6EA', { light: [4, 5], shade: [10, 10], dark: '#E2C0CC' });
    a.line(open('16,-786 30,-830 70,-846'), INK, 16);
    a.line(open('16,-786 30,-830 70,-846'), '#5E9A4A', 7);
    a.solid(circle(4, -768, 42), '#D8304A', { light: [5, 6], bright: '#FFB0B8', shade: [9, 9] });
  },
  pot: a => {
    for (const side of [-1, 1]) a.line(open(`${116 * side},-690! ${170 * side},-696 ${170 * side},-660 ${116 * side},-654!`), INK, 26);
    for (const side of [-1, 1]) a.line(open(`${116 * side},-690! ${170 * side},-696 ${170 * side},-660 ${116 * side},-654!`), C.ironLit, 12);
    a.solid(S('-126,-724! 126,-724! 132,-640 108,-596! -108,-596! -132,-640'), C.iron, { light: [6, 7], bright: C.ironLit, shade: [13, 10] });
    a.solid(S('-140,-730! -96,-776 0,-792 96,-776 140,-730! 0,-716'), C.iron, { light: [5, 6], bright: C.ironLit, shade: [10, 8] });
    a.solid(circle(0, -802, 22), C.cream, { ink: 11, shade: [5, 6] });
  },
};

body('god-fire', [
  {
    name: 'Blaze',
    parent: 'Body',
    pivot: [0, -590],
    loose: 0.3,
    draw: a => tops[C.top](a),
  },
  leg('LegFar', 104, far),
  leg('LegNear', -104, near),
  {
    name: 'ArmFar',
    parent: 'Body',
    pivot: [196, -320],
    draw: a => {
      a.solid(S('166,-374! 232,-370 286,-320 304,-250! 276,-216 230,-228! 212,-280 170,-290'), far(C.clay), { shade: [7, 7] });
      a.solid(S('222,-250! 312,-262! 316,-220! 226,-208!'), C.iron, { ink: 11, light: [3, 4], bright: C.ironLit, shade: [0, 7] });
      a.solid(S('232,-216! 310,-222! 326,-180 300,-142 256,-140 226,-172'), far(C.clay), { shade: [7, 7] });
      for (const x of [262, 288]) a.line(open(`${x},-166! ${x - 2},-142!`), INK, 6);
    },
  },
  {
    name: 'Body',
    parent: null,
    pivot: [0, -110],
    draw: a => {
      // the chimney, and how it is held together
      a.solid(S('-74,-496! -62,-590! 62,-590! 74,-496!'), C.brick, { light: [4, 5], shade: [12, 4] });
      a.solid(rect(-86, -614, 172, 34, 9), C.iron, { light: [4, 5], bright: C.ironLit, shade: [6, 8] });
      a.solid(dome, C.clay, { light: [7, 9], bright: C.lit, shade: [18, 12] });
      [-450, -386, -322, -258, -194, -130].forEach((y, row) => {
        const { left, right } = both(dome, rect(-400, y - 1, 800, 2)).bounds;
        a.line(open(`${left + 9},${y} ${(left + right) / 2},${y + 12} ${right - 9},${y}`), C.brick, 6);
        if (y < -140) for (let x = -180 + (row % 2) * 36; x <= 190; x += 72) if (x > left + 18 && x < right - 18) a.line(open(`${x},${y + 12}! ${x},${y + 68}!`), C.brick, 5);
      });
      a.solid(both(dome, S('-300,-132! 0,-112 300,-132! 300,-80! -300,-80!')), C.iron, { ink: 9, shade: 0, light: [0, 5], bright: C.ironLit });
      // the stokehole
      a.line(stokehole, INK, 44);
      a.line(stokehole, C.cream, 26);
      a.fill(stokehole, INK);
      glow(a, S('-84,-140! -70,-196 -50,-176 -30,-244! 0,-196 14,-260! 40,-196 64,-236! 84,-180 98,-204! 112,-140!'), 110, 40);
      // eyes of fire, under brows of iron
      for (const [x, r] of [[-40, 38], [72, 34]]) {
        a.solid(ellipse(x, -352, r, 34), INK, { ink: 8, shade: 0 });
        glow(a, ellipse(x + 6, -346, r * 0.56, 21), 24);
        a.fill(ellipse(x + 8, -344, 7, 13), INK);
        a.fill(circle(x + 14, -354, 5), '#FFFFFF');
      }
      a.solid(S('-108,-398! -50,-404 12,-356! -2,-336! -52,-374 -100,-368!'), C.iron, { ink: 10, light: [3, 4], bright: C.ironLit, shade: 0 });
      a.solid(S('136,-396! 84,-402 26,-356! 40,-336! 84,-372 128,-366!'), C.iron, { ink: 10, light: [3, 4], bright: C.ironLit, shade: 0 });
    },
  },
  {
    name: 'Lids',
    parent: 'Body',
    blinks: true,
    pivot: [16, -350],
    draw: a => {
      for (const [x, r] of [[-40, 38], [72, 34]]) {
        a.fill(both(ellipse(x, -352, r, 34), rect(x - 50, -370, 100, 60)), C.clay);
        a.line(open(`${x - r + 8},-344 ${x},-330 ${x + r - 8},-344`), INK, 9);
      }
    },
  },
  {
    name: 'Grate',
    parent: 'Body',
    pivot: [14, -288],
    draw: a => {
      const bars = unite(...[-56, -20, 14, 48, 84].map(x => rect(x - 7, -292, 14, 158, 5)), rect(-86, -190, 200, 14, 5), rect(-74, -296, 176, 18, 7));
      a.solid(bars, C.iron, { ink: 9, light: [3, 3], bright: C.ironLit, shade: [3, 0] });
    },
  },
  {
    name: 'ArmNear',
    parent: 'Body',
    pivot: [-196, -330],
    draw: a => {
      // tongs with the first lamp bowl, still hot
      for (const [points, width] of [['-262,-200! -300,-330! -352,-400 -330,-470!', 0], ['-262,-200! -254,-330! -232,-400 -262,-470!', 0]]) {
        a.line(open(points), INK, 25);
        a.line(open(points), C.iron, 12);
      }
      const bowl = S('-372,-506! -222,-506! -236,-446 -270,-424 -324,-424 -358,-446');
      a.under(bowl);
      glow(a, bowl, 80);
      a.solid(ellipse(-297, -506, 78, 17), C.heat[2], { ink: 10, shade: 0 });
      glow(a, S('-340,-506! -332,-540 -300,-590! -270,-546 -254,-506!'), 60, 10);
      a.solid(S('-166,-386! -236,-380 -292,-320 -306,-236! -276,-208 -228,-220! -212,-276 -166,-296'), C.clay, { light: [5, 7], bright: C.lit, shade: [8, 9] });
      a.solid(S('-220,-246! -312,-258! -318,-216! -226,-204!'), C.iron, { ink: 11, light: [3, 4], bright: C.ironLit, shade: [0, 7] });
      a.solid(S('-232,-212! -312,-218! -328,-178 -302,-140 -258,-138 -226,-168'), C.clay, { light: [4, 4], bright: C.lit, shade: [7, 7] });
      for (const x of [-290, -264]) a.line(open(`${x},-164! ${x + 2},-140!`), INK, 6);
    },
  },
], {
  palette: C,
  portrait: ['Blaze', 'Body', 'Grate'],
  skins: {
    sweet: { clay: '#80503A', brick: '#56301F', lit: '#C09070', iron: '#E8789C', ironLit: '#FFD0DE', cream: '#FFF0DA', top: 'cream' },
    kitchen: { clay: '#5E8A9E', brick: '#3C6074', lit: '#B4DAE0', iron: '#4A4658', ironLit: '#9C98AC', heat: ['#F2FFFF', '#8CE0F0', '#3F7CC8'], top: 'pot' },
  },
  motions: {
    idle: { time: 1.8, loop: true, poses: { 0: { Blaze: -4 }, 0.5: { Blaze: 5, ArmNear: 4, ArmFar: -4, Grate: 2, swell: 0.025 } } },
    run: {
      time: 0.8,
      loop: true,
      poses: {
        0: { Body: -5, LegNear: -16, LegFar: 18, ArmNear: 8, Blaze: -8 },
        0.25: { lift: 20 },
        0.5: { Body: 5, LegNear: 20, LegFar: -16, ArmFar: -8, Blaze: -12 },
        0.75: { lift: 20 },
      },
    },
    attack1: {
      time: 0.7,
      poses: {
        0: {},
        0.3: { Body: -8, ArmNear: -34, ArmFar: 14, Blaze: -14, Grate: -10, LegNear: 8, LegFar: 8, swell: 0.04 },
        0.5: { Body: 9, ArmNear: 96, ArmFar: -20, Blaze: 22, Grate: 26, LegNear: -9, LegFar: -9 },
        1: {},
      },
    },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.2: { swell: -0.09, Blaze: -6 },
        0.46: { ArmNear: 70, ArmFar: -80, LegNear: 14, LegFar: -14, Blaze: 8, lift: 150, swell: 0.06 },
        0.64: { ArmNear: -14, ArmFar: 14, Grate: 20, Blaze: -16, swell: -0.12 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -6, Blaze: 18, Grate: 16, ArmNear: 20, ArmFar: -10, swell: -0.03 }, 1: {} } },
    stun: { time: 1.3, loop: true, poses: { 0: { Body: 4, Blaze: 24, Grate: 10, ArmNear: -8 }, 0.5: { Body: -4, Blaze: -24, Grate: -10, ArmFar: 8 } } },
    fall: { time: 0.9, poses: { 0: { Body: -6, Blaze: -10 }, 1: { Body: 5, Blaze: 64, Grate: 44, LegNear: 76, LegFar: -76, ArmNear: -26, ArmFar: 24, lift: -84, swell: -0.06 } } },
  },
});

// He throws them in threes.
piece('lamp-bowl', a => {
  const bowl = S('-38,-10! 38,-10! 32,18 14,30 -14,30 -32,18');
  a.under(bowl);
  a.fill(bowl, { rad: [0, 4, 44], stops: C.heat.map((color, i) => [i / 2, color]) });
  a.solid(ellipse(0, -10, 40, 9), C.heat[2], { ink: 7, shade: 0 });
  a.fill(S('-22,-10! -18,-28 0,-54! 14,-30 22,-10!'), C.heat[1]);
});
