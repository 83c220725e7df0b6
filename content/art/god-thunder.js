// The Storm Drummer: as broad as he is high. His belly is the largest drum of his ring, and his hair is weather.
const { body, S, open, polygon, circle, ellipse, rect, both, turned, moved, unite, mix, times, INK, DUSK } = require('art')(module);
const C = { skin: '#5A55B4', wood: '#C2452E', rim: '#F2B944', hide: '#FFF3D6', hair: '#EEEBFF', sash: '#2E2A66', stick: '#F7D58C', hat: null };
const near = color => color,
  far = color => mix(color, DUSK, 0.26);

// Three drops that chase each other
const whirl = (a, x, y, size, color) =>
  times(3, i => a.fill(turned(moved(S(`${-size * 0.5},${-size * 0.92}! ${size * 0.2},${-size} ${size * 0.6},${-size * 0.5} ${size * 0.34},${-size * 0.1} ${-size * 0.06},${-size * 0.14} ${-size * 0.08},${-size * 0.5} ${size * 0.06},${-size * 0.76}`), x, y), i * 120, x, y), color));
const drum = (a, x, y, r) => {
  a.solid(circle(x, y, r), C.wood, { light: [4, 5], shade: [7, 7] });
  a.solid(circle(x, y, r * 0.76), C.hide, { ink: 7, shade: [5, 5], dark: '#E2C79E' });
  whirl(a, x, y, r * 0.5, C.sash);
};
// What hangs in the rings of his relatives
const lantern = (a, x, y, r) => {
  const lamp = moved(S('-34,-50! 34,-50! 60,0 34,50! -34,50! -60,0'), x, y);
  a.under(lamp);
  a.fill(lamp, { rad: [x, y, r], stops: [[0, '#FFF6CC'], [0.5, '#FFC765'], [1, '#E8703A']] });
  for (const dy of [-25, 0, 25]) a.line(moved(open(`${-54 + Math.abs(dy) / 3},${dy} 0,${dy + 8} ${54 - Math.abs(dy) / 3},${dy}`), x, y), '#C8602E', 4);
  for (const dy of [-64, 48]) a.solid(moved(rect(-34, dy, 68, 18, 6), x, y), C.wood, { ink: 10, shade: [0, 6] });
};
const clock = a => {
  a.solid(circle(0, -380, 350), C.wood, { light: [8, 10], shade: [14, 14] });
  a.solid(circle(0, -380, 300), C.hide, { ink: 11, shade: [10, 12], dark: '#C9B9C4' });
  times(12, i => a.line(turned(open('0,-664! 0,-616!'), i * 30, 0, -380), C.sash, i % 3 ? 12 : 24));
  a.line(open('0,-380! 0,-650!'), C.wood, 22);
  a.line(turned(open('0,-380! 0,-640!'), -9, 0, -380), INK, 16);
};

const arm = (side, name, shade) => {
  const at = points => S(points.replace(/(-?\d+),/g, (_, x) => x * side + ','));
  return [
    {
      name: 'Arm' + name,
      parent: 'Body',
      pivot: [164 * side, -356],
      draw: a => a.solid(at('130,-398 196,-404 262,-346 290,-290 268,-252 226,-254 180,-290 128,-322'), shade(C.skin), { light: [5, 6], shade: [8, 10] }),
    },
    {
      name: 'Fore' + name,
      parent: 'Arm' + name,
      pivot: [256 * side, -284],
      draw: a => {
        const stick = at('262,-404! 250,-396! 176,-520! 192,-530!');
        a.solid(stick, C.stick, { ink: 11, shade: [4, 2] });
        a.solid(circle(182 * side, -530, 21), C.hide, { ink: 11, shade: [5, 5], dark: '#E2C79E' });
        a.solid(at('226,-282 232,-350 236,-384 292,-390 300,-340 292,-268 256,-246'), shade(C.skin), { light: [5, 6], shade: [9, 8] });
        a.solid(at('234,-350! 298,-352! 300,-318! 232,-316!'), C.rim, { ink: 9, shade: [0, 7] });
        a.solid(at('228,-398 246,-428 284,-426 302,-398 290,-370 240,-368'), shade(C.skin), { light: [4, 5], shade: [7, 7] });
        for (const x of [252, 270]) a.line(at(`${x},-424! ${x - 2},-404!`), INK, 5);
      },
    },
  ];
};
const leg = (name, x, shade) => ({
  name,
  parent: 'Body',
  pivot: [x, -110],
  draw: a => {
    a.solid(moved(S('-62,-36 20,-40 62,-22 66,2! -62,2! -70,-16'), x, 0), shade(C.skin), { light: [4, 5], shade: [8, 6] });
    for (const t of [18, 38]) a.line(moved(open(`${t},-16! ${t + 2},0!`), x, 0), INK, 5);
    a.solid(moved(S('-78,-150 70,-150 66,-80 44,-30! -54,-30! -80,-80'), x, 0), C.sash, { light: [4, 5], shade: [9, 5] });
    a.fill(moved(polygon('-54,-50 46,-50 42,-32 -54,-32'), x, 0), C.rim);
  },
});
C.ring = drum;
const [armFar, foreFar] = arm(1, 'Far', far),
  [armNear, foreNear] = arm(-1, 'Near', near);

body('god-thunder', [
  {
    name: 'Ring',
    parent: 'Body',
    pivot: [0, -380],
    draw: a => {
      const ring = circle(0, -380, 336);
      if (C.ring === clock) return clock(a);
      a.line(ring, INK, 30);
      a.line(ring, C.rim, 15);
      for (let i = -3; i <= 3; i++) C.ring(a, Math.sin(i * 0.66) * 336, -380 - Math.cos(i * 0.66) * 336, 64);
    },
  },
  leg('LegFar', 84, far),
  leg('LegNear', -84, near),
  {
    name: 'Body',
    parent: null,
    pivot: [0, -130],
    draw: a => {
      const belly = S('0,-412 130,-402 206,-330 216,-220 168,-120 60,-84 -60,-84 -168,-120 -216,-220 -206,-330 -130,-402');
      a.solid(belly, C.skin, { light: [6, 8], shade: [14, 14] });
      a.fill(both(belly, S('-240,-150! 0,-112 240,-150! 240,-60! -240,-60!')), C.sash);
      a.solid(ellipse(16, -250, 152, 142), C.wood, { ink: 11, light: [5, 6], shade: [8, 9] });
      times(14, i => a.fill(circle(16 + Math.sin((i * Math.PI) / 7) * 138, -250 - Math.cos((i * Math.PI) / 7) * 128, 6), C.rim));
      a.solid(ellipse(16, -250, 120, 112), C.hide, { ink: 9, shade: [9, 9], dark: '#E2C79E' });
      whirl(a, 16, -250, 74, C.sash);
    },
  },
  armFar,
  foreFar,
  {
    name: 'Head',
    parent: 'Body',
    pivot: [10, -390],
    draw: a => {
      const cloud = times(9, i => circle(16 + Math.sin(((i * 30 - 120) * Math.PI) / 180) * 104, -478 - Math.cos(((i * 30 - 120) * Math.PI) / 180) * 82, [34, 44, 50, 46, 56, 48, 52, 42, 32][i])).reduce((one, two) => unite(one, two));
      a.solid(cloud, C.hair, { light: [5, 7], shade: [10, 11], dark: '#B9B2E2' });
      const face = S('24,-548 100,-520 120,-460 104,-400 24,-374 -56,-400 -76,-460 -56,-520');
      a.solid(face, C.skin, { light: [5, 6], shade: [8, 9], ink: 11 });
      for (const [x, lean] of [[-24, -1], [92, 1]]) a.solid(S(`${x - 18},-534! ${x + lean * 10},-590! ${x + 18},-530!`), C.rim, { ink: 10, shade: [5, 4], light: [3, 3] });
      for (const [x, rx] of [[4, 25], [74, 22]]) {
        a.solid(ellipse(x, -470, rx, 26), C.hide, { ink: 8, shade: [4, 4], dark: '#D9CBE8' });
        a.fill(ellipse(x + 6, -466, rx * 0.5, 15), INK);
        a.fill(circle(x + 9, -473, 5), '#FFFFFF');
      }
      a.solid(S('-40,-500! 20,-494 34,-474! 10,-482 -36,-482!'), C.hair, { ink: 8, shade: 0 });
      a.solid(S('106,-504! 62,-494 50,-474! 70,-482 104,-484!'), C.hair, { ink: 8, shade: 0 });
      a.solid(unite(circle(-36, -400, 30), circle(0, -384, 32), circle(44, -380, 32), circle(84, -398, 28)), C.hair, { ink: 10, shade: [6, 7], dark: '#B9B2E2' });
      a.fill(S('-8,-424! 40,-432 86,-424! 74,-394 40,-384 4,-394'), INK);
      a.fill(polygon('2,-423 20,-427 14,-408'), '#FFFFFF');
      a.fill(polygon('78,-424 60,-427 66,-408'), '#FFFFFF');
      a.fill(S('22,-396! 40,-404 58,-396! 40,-388'), '#E5605A');
    },
  },
  {
    name: 'Hat',
    parent: 'Head',
    pivot: [24, -550],
    draw: a => {
      if (C.hat === 'party') {
        const hat = S('-66,-552! 24,-740! 114,-552! 24,-532');
        a.solid(hat, C.rim, { light: [5, 6], shade: [10, 6] });
        for (const y of [-690, -640, -590]) a.fill(both(hat, turned(rect(-100, y, 250, 20), -14, 24, y)), C.wood);
        a.solid(times(6, i => circle(24 + Math.sin(i) * 18, -742 - Math.cos(i) * 18, 15)).reduce((one, two) => unite(one, two)), C.hide, { ink: 10, shade: [5, 5], dark: '#E2C79E' });
      } else if (C.hat) {
        a.solid(S('-80,-536! 20,-566 128,-534! 126,-494! 20,-524 -78,-496!'), C.hide, { ink: 10, shade: [0, 8], dark: '#E2C79E' });
        a.fill(circle(24, -544, 14), C.wood);
        a.solid(S('118,-530! 176,-566 190,-530! 150,-516 186,-486! 150,-480 116,-500!'), C.hide, { ink: 10, shade: [4, 5], dark: '#E2C79E' });
      }
    },
  },
  {
    name: 'Lids',
    parent: 'Head',
    blinks: true,
    pivot: [40, -470],
    draw: a => {
      for (const [x, rx] of [[4, 26], [74, 23]]) {
        a.fill(ellipse(x, -470, rx, 27), C.skin);
        a.line(open(`${x - 20},-464 ${x},-456 ${x + 18},-464`), INK, 8);
      }
    },
  },
  armNear,
  foreNear,
], {
  palette: C,
  portrait: ['Head', 'Hat'],
  skins: {
    birthday: { skin: '#2F9A94', wood: '#E0588A', rim: '#FFD45A', sash: '#7A3A8E', hat: 'party' },
    festival: { skin: '#C9503E', wood: '#2E6FB4', hair: '#3A3258', sash: '#2C3068', ring: lantern, hat: 'band' },
    // It comes with its last hour.
    oldyear: { skin: '#66708E', wood: '#8E2F3A', rim: '#C9A35A', hair: '#F6F2EA', sash: '#3A2440', ring: clock },
  },
  motions: {
    idle: { time: 1.6, loop: true, poses: { 0: { Head: 3 }, 0.5: { Ring: 5, Head: -3, ForeNear: -8, ForeFar: 8, swell: 0.02 } } },
    run: {
      time: 0.8,
      loop: true,
      poses: {
        0: { Body: -4, Ring: -6, Head: 3, LegNear: -20, LegFar: 16, ForeNear: -14, ForeFar: 4 },
        0.25: { lift: 22 },
        0.5: { Body: 5, Ring: 6, Head: -3, LegNear: 18, LegFar: -22, ForeNear: -2, ForeFar: 16 },
        0.75: { lift: 22 },
      },
    },
    attack1: {
      time: 0.7,
      poses: {
        0: {},
        0.2: { ForeNear: -24, ForeFar: 24, ArmNear: 12, ArmFar: -12, Ring: -10, Head: -6 },
        0.42: { ForeNear: 88, ForeFar: 30, ArmNear: 8, ArmFar: -16, Ring: 12, Head: 8, swell: -0.03 },
        0.64: { ForeNear: -16, ForeFar: -88, ArmNear: 10, ArmFar: -8, Ring: 24, Head: 2, swell: -0.03 },
        1: {},
      },
    },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.42: { Body: -5, Ring: -30, Head: -14, ArmNear: 44, ArmFar: -44, ForeNear: -20, ForeFar: 20, swell: 0.06, lift: 30 },
        0.64: { Body: 3, Ring: 26, Head: 12, ArmNear: -2, ArmFar: 2, ForeNear: 92, ForeFar: -92, swell: -0.09 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -5, Ring: -14, Head: -12, ForeNear: -30, ForeFar: 24, swell: -0.04 }, 1: {} } },
    stun: { time: 1.3, loop: true, poses: { 0: { Ring: 8, Head: 14, ForeNear: -60, ForeFar: 60 }, 0.5: { Ring: -8, Head: -12, ForeNear: -68, ForeFar: 66 } } },
    fall: { time: 0.9, poses: { 0: { Body: -6, Head: -10 }, 1: { Ring: 70, Head: 24, LegNear: 62, LegFar: -62, ArmNear: -16, ArmFar: 16, ForeNear: -120, ForeFar: 120, lift: -66 } } },
  },
});
