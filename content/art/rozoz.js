// Rozoz, half moth and half lantern, is put together from genes (src/units/body/SkeletonSlotUtility.h). Each part has
// several forms within one frame, and what genes colour is drawn in white.
const { body, bodyCalled, S, open, circle, ellipse, rect, moved, both, unite, mirrored, INK } = require('art')(module);
require('./foldwing.js');
const white = '#FFFFFF',
  pale = { dark: '#C9BEDC', bright: white },
  gold = '#F2B944';

const shells = [ellipse(0, -150, 78, 68), rect(-64, -220, 128, 140, 44), S('0,-220 48,-200 84,-124 50,-84 -50,-84 -84,-124 -48,-200')];
const shell = shape => a => {
  a.solid(shape, white, pale);
  for (const y of [-196, -108]) a.fill(both(shape, rect(-100, y, 200, 4)), pale.dark);
};
const caps = width => a => [-230, -90].forEach(y => a.solid(rect(-width / 2, y, width, 18, 6), white, { ...pale, ink: 10, shade: [0, 6] }));

const wings = [
  unite(S('-40,-160! -80,-236 -150,-256 -164,-200 -110,-156'), S('-40,-160! -120,-160 -140,-112 -90,-104')),
  S('-40,-160! -84,-230 -172,-262! -150,-206! -166,-176! -128,-156! -132,-116! -80,-124'),
  unite(ellipse(-104, -206, 56, 46), ellipse(-84, -140, 44, 30)),
];
const wing = (shape, x, y) => a => {
  a.solid(moved(shape, x, y), white, { ...pale, ink: 11 });
  a.fill(circle(x - 118, y - 208, 17), pale.dark);
  a.fill(circle(x - 118, y - 208, 8), INK, { op: 0.6 });
};

const eyes = (a, ry) =>
  [2, 48].forEach(x => {
    a.fill(ellipse(x, -156, 11, ry), INK);
    a.fill(circle(x + 3, -161, 4.5), white);
  });
const faces = [
  a => (eyes(a, 15), a.line(open('16,-132 25,-126 34,-132'), INK, 5)),
  a => {
    for (const x of [2, 48]) a.line(open(`${x - 11},-150 ${x},-162 ${x + 11},-150`), INK, 7);
    a.fill(S('14,-138! 36,-138! 25,-120'), INK);
  },
  a => (eyes(a, 12), ['-12,-180! 12,-172!', '62,-180! 38,-172!', '18,-128! 32,-130!'].forEach(line => a.line(open(line), INK, 5))),
];
const cheeks = [
  a => [-18, 62].forEach(x => a.fill(ellipse(x, -134, 11, 7), white, { op: 0.8 })),
  a => a.solid(S('25,-204! 33,-190 25,-180 17,-190'), white, { ink: 0, shade: 0 }),
];
const pair = (shape, options) => a => [shape, mirrored(shape, -1, 1, 4, 0)].forEach(one => a.solid(one, white, { ...pale, ink: 9, shade: [4, 4], ...options }));
const feelers = [
  pair(S('14,-226! 22,-270 62,-294! 56,-256')),
  pair(unite(S('12,-226! 34,-272! 42,-268! 22,-226!'), circle(42, -278, 14))),
  pair(S('18,-222! 30,-262 58,-276! 66,-240 54,-212!')),
];
const tails = [S('-8,-76! 8,-76! 20,-26! 0,-32! -20,-26!'), S('0,-78! 20,-52 4,-18! -4,-36! -16,-28! -18,-54'), S('-9,-78! 9,-78! 2,-46 -22,-22 -52,-26! -38,-36! -44,-50! -18,-52')];
const charms = [
  a => (a.line(open('44,-92! 50,-70!'), INK, 6), a.solid(circle(52, -58, 13), gold, { ink: 8, shade: [3, 3] })),
  a => (a.line(open('44,-92! 50,-74!'), INK, 6), a.solid(rect(40, -74, 22, 40, 3), '#F7E9CB', { ink: 8, shade: 0 }), a.line(open('51,-64! 51,-44!'), '#DB4429', 5)),
];

// Slot `slot` of a part: its forms are the attachments 1, 2 ...
const part = (type, slot, pivot, frame, draws, more) => ({
  name: `${type}Slot${slot}`,
  parent: 'BodySlot1',
  pivot,
  frame,
  draw: draws[0],
  forms: Object.fromEntries(draws.map((draw, i) => [`${type}Attachment${i + 1}_${slot}`, draw])),
  ...more,
});
const parts = [
  part('Wing', 1, [-20, -170], [-160, -296, 170, 196], wings.map(shape => wing(shape, 26, -18))),
  part('Wing', 2, [-44, -160], [-186, -278, 170, 196], wings.map(shape => wing(shape, 0, 0))),
  part('Tail', 1, [0, -80], [-64, -90, 100, 84], tails.map(shape => a => a.solid(shape, white, { ...pale, ink: 9, shade: [4, 4] })), { loose: 0.8 }),
  part('EarDeco', 1, [4, -224], [-72, -306, 152, 106], feelers, { loose: 0.3 }),
  part('Charm', 1, [44, -92], [28, -100, 48, 78], charms, { loose: 0.9 }),
  part('Body', 1, [0, -150], [-96, -232, 194, 166], shells.map(shell), { parent: null }),
  part('Body', 2, [0, -150], [-56, -240, 114, 180], [caps(68), caps(88), caps(56)]),
  part('FaceDeco', 1, [24, -150], [-34, -210, 112, 90], cheeks),
  part('Face', 1, [24, -150], [-20, -188, 90, 74], faces),
];

// It flies as others do, with its own names for the parts.
const names = { Body: 'BodySlot1', WingFar: 'WingSlot1', WingNear: 'WingSlot2', Tail: 'TailSlot1' };
const renamed = (object, change) => Object.fromEntries(Object.entries(object).map(change));
const flyingLike = motions =>
  renamed(motions, ([name, motion]) => [
    name,
    { ...motion, poses: renamed(motion.poses, ([at, pose]) => [at, renamed(pose, ([key, v]) => [names[key] || key, key.startsWith('Wing') ? v / 2 : v])]) },
  ]);

body('rozoz', parts, { motions: flyingLike(bodyCalled('foldwing').motions) });
