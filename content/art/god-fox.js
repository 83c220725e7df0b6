// The Nine-Light Fox: her tails are lights, and eight of the nine are lies. The true one burns gold.
const { body, S, open, circle, ellipse, rect, both, turned, moved, mix, INK, DUSK } = require('art')(module);
const C = { fur: '#FBEFE8', white: '#FFFFFF', sock: '#8A2C62', mark: '#D8447E', lie: ['#F4FDFF', '#86CEFF', '#6A5CE0'], truth: ['#FFFCE4', '#FFCF5A', '#F0702F'], loot: null };
const near = color => color,
  far = color => mix(color, DUSK, 0.24);
const root = [-104, -250];

// Nine plumes of flame, fanned out from the root; the ones in the middle are the longest.
const tail = i => {
  const lean = -100 + i * 15.5,
    long = 1 - Math.abs(i - 4.4) * 0.035,
    [x, y] = root;
  const at = points => turned(moved(S(points.replace(/[-\d]+/g, v => v * long)), x, y), lean, x, y);
  return {
    name: 'Tail' + (i + 1),
    parent: 'Body',
    pivot: root,
    loose: 0.3,
    draw: a => {
      const [core, glow, edge] = C[i === 5 ? 'truth' : 'lie'],
        plume = at('-12,10! -20,-90 -46,-190 -52,-270 -34,-340 14,-400 2,-452! 44,-410 62,-340 56,-262 30,-170 16,-80 12,10!'),
        heart = at('2,-170! -24,-236 -20,-296 10,-352! 32,-300 28,-232'),
        { x: cx, y: cy } = heart.position;
      a.under(plume);
      a.fill(plume, { rad: [cx, cy, 200], stops: [[0, core], [0.4, glow], [1, edge]] });
      a.fill(heart, core, { op: 0.85 });
    },
  };
};
const socks = (a, shape, shade, x) => a.fill(both(shape, S(`${x - 90},-74! ${x - 24},-98 ${x + 6},-74 ${x + 70},-100! ${x + 70},10! ${x - 90},10!`)), shade(C.sock));
const hindLeg = (name, x, shade) => ({
  name,
  parent: 'Body',
  pivot: [x, -186],
  draw: a => {
    const at = points => moved(S(points), x, 0),
      shape = at('-52,-206 -20,-238 30,-222 44,-170 20,-116 -8,-82! 8,-34! 36,-14 30,2! -24,2! -22,-34 -46,-86 -40,-122 -62,-160');
    a.solid(shape, shade(C.fur), { light: [4, 5], shade: [9, 4] });
    socks(a, shape, shade, x);
  },
});
const foreLeg = (name, x, shade) => ({
  name,
  parent: 'Body',
  pivot: [x, -200],
  draw: a => {
    const shape = moved(S('-34,-226 30,-226 30,-130 16,-34! 42,-14 36,2! -20,2! -16,-60 -26,-130'), x, 0);
    a.solid(shape, shade(C.fur), { light: [4, 5], shade: [9, 4] });
    socks(a, shape, shade, x);
  },
});
const ear = (name, x, lean, shade) => ({
  name,
  parent: 'Head',
  pivot: [x, -484],
  loose: 0.15,
  draw: a => {
    const at = points => turned(moved(S(points), x, -484), lean, x, -484);
    const shape = at('-42,30! -50,-50 -14,-150! 30,-84 46,24!');
    a.solid(shape, shade(C.fur), { light: [4, 4], shade: [7, 6] });
    a.fill(at('-16,10! -24,-46 -10,-112! 16,-62 22,8!'), shade(C.mark));
    a.fill(both(shape, at('-60,-104! -20,-88 4,-108 40,-92! 20,-170! -40,-170!')), shade(C.sock));
  },
});

// The tails sway from the lowest, which turns by `first`, to the one over her back.
const tails = (first, last) => Object.fromEntries(Array.from({ length: 9 }, (_, i) => ['Tail' + (i + 1), Math.round(first + ((last - first) * i) / 8)]));

// What her relatives carry off
const loot = {
  lantern: a => {
    const lamp = S('254,-272! 318,-272! 336,-226 318,-180! 254,-180! 236,-226');
    a.line(open('286,-326! 286,-280!'), INK, 10);
    a.under(lamp);
    a.fill(lamp, { rad: [286, -226, 56], stops: [[0, '#FFF6CC'], [0.5, '#FFC765'], [1, '#E8703A']] });
    for (const y of [-250, -226, -202]) a.line(open(`${246 + Math.abs(y + 226) / 3},${y} 286,${y + 7} ${326 - Math.abs(y + 226) / 3},${y}`), '#C8602E', 4);
    for (const y of [-286, -188]) a.solid(rect(256, y, 60, 16, 5), '#B8482F', { ink: 9, shade: [0, 5] });
  },
  cakes: a => {
    a.solid(S('286,-310! 250,-344 226,-330! 240,-300! 270,-290!'), '#D8447E', { ink: 10, shade: [5, 5] });
    a.solid(S('286,-310! 318,-340 346,-324! 328,-296! 300,-290!'), '#D8447E', { ink: 10, shade: [5, 5] });
    a.solid(S('286,-314 312,-288 350,-246 342,-196 286,-176 230,-196 222,-246 260,-288'), '#D8447E', { ink: 11, light: [4, 5], shade: [9, 9] });
    for (const [x, y, color] of [[256, -236, '#FFF6E0'], [312, -240, '#F9D0A0'], [286, -204, '#C4E4A8']]) a.solid(S(`${x - 20},${y + 6}! ${x},${y - 15} ${x + 20},${y + 6}! ${x},${y + 14}`), color, { ink: 6, shade: [3, 3] });
  },
};

body('god-fox', [
  ...[0, 8, 1, 7, 2, 6, 3, 5, 4].map(tail),
  hindLeg('LegFar1', -46, far),
  foreLeg('LegFar2', 142, far),
  {
    name: 'Body',
    parent: null,
    pivot: [0, -210],
    draw: a => {
      const shape = S('-150,-226 -110,-286 -20,-290 70,-318 170,-330 202,-260 168,-180 90,-166 10,-186 -60,-166 -130,-170');
      a.solid(shape, C.fur, { light: [5, 7], shade: [10, 14] });
      for (const x of [-34, 0, 34]) a.line(open(`${x - 14},-276 ${x + 2},-252 ${x - 4},-226`), C.mark, 9);
    },
  },
  foreLeg('LegNear2', 96, near),
  hindLeg('LegNear1', -92, near),
  {
    name: 'Chest',
    parent: 'Body',
    pivot: [130, -310],
    loose: 0.2,
    draw: a => a.solid(S('60,-346! 196,-350! 224,-290 206,-244! 190,-252! 166,-196! 146,-234! 116,-204! 106,-250! 66,-236! 78,-284 46,-290!'), C.white, { shade: [9, 9], dark: '#D6C2DC' }),
  },
  ear('EarFar', 210, 14, far),
  ear('EarNear', 110, -12, near),
  {
    name: 'Head',
    parent: 'Body',
    pivot: [130, -340],
    draw: a => {
      const head = S('156,-524 226,-502 262,-448 284,-408! 288,-392 328,-368 330,-350 290,-328 220,-314 150,-318 92,-340! 24,-330! 50,-368! 4,-384! 48,-440 92,-502');
      a.solid(head, C.fur, { light: [5, 7], shade: [10, 11] });
      a.fill(both(head, S('0,-372! 80,-384 150,-358 204,-388! 240,-392 280,-396! 360,-390! 340,-290! 0,-290!')), C.white);
      a.fill(S('190,-512! 208,-478 194,-442! 176,-478'), C.mark);
      // slanted eyes, each under a painted stroke
      a.fill(S('108,-436! 150,-440 190,-404! 170,-384 144,-386 126,-402'), INK);
      a.fill(S('276,-436! 246,-438 222,-404! 234,-385 256,-388 268,-402'), INK);
      for (const [x, r] of [[155, 15], [248, 12]]) {
        a.fill(ellipse(x, -409, r, r + 4), '#FFC94E');
        a.fill(ellipse(x + 1, -408, r * 0.45, r + 1), INK);
        a.fill(circle(x + 6, -417, 5), C.white);
      }
      a.line(open('86,-452! 140,-460 194,-418!'), C.mark, 11);
      a.line(open('258,-452 238,-442 220,-418!'), C.mark, 10);
      a.fill(S('296,-376 328,-372 334,-354 316,-346 298,-356'), INK);
      a.line(open('310,-346 290,-334 262,-342 236,-336'), INK, 6);
      a.fill(S('282,-336! 268,-340! 272,-320!'), C.white);
      for (const y of [-372, -356]) a.line(open(`72,${y}! 112,${y + 4}!`), C.mark, 7);
    },
  },
  { name: 'Loot', parent: 'Head', pivot: [290, -340], loose: 0.5, draw: a => C.loot && loot[C.loot](a) },
  {
    name: 'Lids',
    parent: 'Head',
    blinks: true,
    pivot: [200, -410],
    draw: a => {
      a.fill(S('104,-438! 150,-442 192,-404! 170,-380 142,-382 122,-400'), C.fur);
      a.fill(S('276,-438! 246,-440 220,-404! 234,-381 258,-384 270,-400'), C.fur);
      a.line(open('120,-410! 150,-390 184,-398!'), INK, 8);
      a.line(open('228,-398! 248,-390 270,-408!'), INK, 8);
    },
  },
], {
  palette: C,
  portrait: ['EarFar', 'EarNear', 'Head'],
  skins: {
    // who steals the clan's lanterns, and who took the rice cakes
    thief: { fur: '#EE8E44', white: '#FFF6E6', sock: '#5A2C30', mark: '#FFE08A', loot: 'lantern' },
    harvest: { fur: '#4A58A4', white: '#F6EFE0', sock: '#2C3068', mark: '#F2C95A', lie: ['#FFFDEC', '#FFE394', '#E2983C'], truth: ['#FFFFFF', '#D4F0FF', '#6FA0F0'], loot: 'cakes' },
  },
  motions: {
    idle: { time: 2.4, loop: true, poses: { 0: tails(4, -4), 0.5: { ...tails(-5, 5), Head: -3, EarNear: -3, EarFar: 3, swell: 0.015 } } },
    run: {
      time: 0.56,
      loop: true,
      poses: {
        0: { ...tails(-14, -10), Body: 4, Head: -4, LegNear1: -30, LegFar1: -20, LegNear2: 28, LegFar2: 36 },
        0.5: { ...tails(-22, -22), Body: -6, Head: 5, LegNear1: 36, LegFar1: 28, LegNear2: -40, LegFar2: -32, lift: 34 },
      },
    },
    attack1: { time: 0.7, poses: { 0: {}, 0.35: { ...tails(-16, -20), Body: 6, Head: 8, LegNear2: -8, LegFar2: -8 }, 0.55: { ...tails(20, 12), Body: -7, Head: -10, LegNear2: 8, LegFar2: 8 }, 1: {} } },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.3: { ...tails(-6, -14), Body: 5, Head: 10, swell: -0.1 },
        0.5: { ...tails(-26, -30), Body: -20, Head: 12, LegNear1: 40, LegFar1: 30, LegNear2: -50, LegFar2: -36, lift: 150 },
        0.64: { ...tails(14, 14), Body: 9, Head: 14, LegNear1: -8, LegFar1: -8, LegNear2: -12, LegFar2: -12, swell: -0.08 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { ...tails(12, -8), Body: -5, Head: -14, EarNear: -20, EarFar: -16 }, 1: {} } },
    stun: { time: 1.3, loop: true, poses: { 0: { ...tails(-22, -8), Head: 14, EarNear: -24, EarFar: 10 }, 0.5: { ...tails(-26, -14), Head: 2, EarNear: -16, EarFar: 16 } } },
    fall: { time: 0.9, poses: { 0: { Head: -14 }, 1: { ...tails(22, 30), Head: 26, EarNear: -40, EarFar: 20, LegNear1: -78, LegFar1: -70, LegNear2: -82, LegFar2: -76, lift: -112 } } },
  },
});
