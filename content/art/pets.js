// The pets that can be collected. Each family is one body: its second form is the skin "second", in other colours and
// with a scarf, its third form the skin "third", which wears a crown too. `pet-NAME-1` to `-3` are their portraits.
const { body, bodyCalled, piece, pic, lids, S, open, polygon, circle, ellipse, rect, moved, unite, both, cut, turned, mix, DUSK, COLOR } = require('art')(module);
const { K, eye } = require('./bodies.js');

const P = { form: 1, fur: K.cream, belly: K.white, accent: K.red };
const far = color => mix(color, DUSK, 0.25);
const lit = { light: [4, 6] };
const part = (name, parent, pivot, draw, more) => ({ name, parent, pivot, draw, ...more });

// --- What the later forms wear. The clear ground keeps its room in all forms, so that a screen shows them at one size.
const worn = (form, x, y, room, draw) => a => {
  a.fill(rect(x + room[0], y + room[1], room[2], room[3]), K.white, { op: 0.001 });
  if (P.form >= form) draw(a, (points, shape = S) => moved(shape(points), x, y));
};
const scarf = (x, y) =>
  part('Scarf', 'Body', [x, y], worn(2, x, y, [-112, -30, 176, 88], (a, at) => {
    a.solid(at('-36,-6! -70,-14 -100,0! -84,14! -94,34! -62,28 -34,12!'), P.accent, { ink: 9, shade: [4, 4] });
    a.solid(at('-44,-14! 4,-6 50,-14! 50,10! 4,22 -44,10!'), P.accent, { ink: 9, shade: [4, 5] });
    a.solid(moved(circle(14, 30, 13), x, y), K.gold, { ink: 8, shade: [3, 3] });
  }));
const crown = (x, y) =>
  part('Crown', 'Head', [x, y], worn(3, x, y, [-48, -58, 96, 76], (a, at) => {
    a.solid(at('-28,6 -36,-36 -15,-18 0,-46 15,-18 36,-36 28,6', polygon), K.gold, { ink: 9, shade: [4, 4], light: [2, 3] });
    a.fill(moved(circle(0, -8, 6), x, y), P.accent);
  }));

// --- What all have
const EYES = [[18, 11, 15], [68, 9.5, 14]]; // x, half the width, half the height
const face = (a, y, eyes = EYES) => {
  for (const [x, rx, ry] of eyes) eye(a, x, y, rx, ry);
  a.fill(ellipse(-6, y + 24, 13, 8), K.blush, { op: 0.75 });
};
const closed = (y, color, eyes = EYES) => lids('Head', () => P[color], eyes.map(([x, rx, ry]) => [x, y, rx + 2, ry + 2]));
const muzzle = (a, y, nose) => {
  a.fill(S(`38,${y}! 54,${y}! 46,${y + 9}!`), nose);
  a.line(open(`32,${y + 16} 40,${y + 20} 46,${y + 12}! 52,${y + 20} 60,${y + 16}`), K.ink, 4);
};
const paw = (name, x, color, height = 46) =>
  part(name, 'Body', [x, -height + 6], a => a.solid(S(`${x - 16},${-height}! ${x + 14},${-height}! ${x + 22},-10 ${x + 12},0! ${x - 18},0!`), color(), { ink: 11, shade: [5, 3] }));
const torso = more =>
  part('Body', null, [0, -50], a => {
    const shape = S('4,-124 50,-100 58,-50 36,-12 -30,-10 -62,-44 -44,-100');
    a.solid(shape, P.fur, lit);
    a.fill(both(shape, ellipse(28, -54, 30, 42)), P.belly);
    if (more) more(a, shape);
  });
const skull = S('24,-232 84,-212 104,-160 80,-116 24,-104 -36,-116 -58,-160 -36,-212');
const onPaws = (tail, more) => [
  part('Tail', 'Body', [-46, -44], tail, { loose: 0.7 }),
  paw('LegFar', 40, () => far(P.fur)),
  torso(more),
  paw('LegNear', -4, () => P.fur),
  scarf(12, -106),
];
const ear = (name, x, draw, loose = 0.25) => part(name, 'Head', [x, -214], draw, { loose });
const pointedEar = (x, tip, color) => a => {
  a.solid(moved(S(`-30,-204! -26,${tip + 30} -12,${tip}! 16,${tip + 26} 32,-214!`), x, 0), color(), { shade: [5, 5] });
  a.fill(moved(S(`-16,-216! -10,${tip + 24}! 16,-222!`), x, 0), P.belly);
};

const hopping = {
  idle: { time: 1.3, loop: true, poses: { 0: { Tail: -8 }, 0.5: { Head: 3, Tail: 10, EarNear: -6, EarFar: 5, Wing: -8, swell: 0.03 } } },
  run: {
    time: 0.42,
    loop: true,
    poses: { 0: { Body: 6, LegNear: -30, LegFar: -24, swell: -0.08 }, 0.5: { Body: -8, LegNear: 34, LegFar: 28, Tail: -16, EarNear: -16, EarFar: -14, Wing: 40, lift: 40, swell: 0.05 } },
  },
  attack1: { time: 0.45, poses: { 0: {}, 0.3: { Body: -16, Head: -10, Tail: 20, swell: -0.1 }, 0.55: { Body: 20, Head: 8, Tail: -24, LegNear: -40, Wing: 50, lift: 26 }, 1: {} } },
  skill: { time: 0.7, poses: { 0: {}, 0.2: { swell: -0.16 }, 0.5: { Head: -10, Tail: -24, LegNear: -40, LegFar: -40, Wing: 60, lift: 70, swell: 0.08 }, 0.8: { swell: -0.1 }, 1: {} } },
  hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -14, Head: -12, swell: -0.08 }, 1: {} } },
  stun: { time: 1.1, loop: true, poses: { 0: { Body: 6, Head: 12 }, 0.5: { Body: -6, Head: -12 } } },
  fall: { time: 0.45, poses: { 0: { Body: -10 }, 1: { Body: -70, Head: -14, LegNear: -30, lift: -16 } } },
};

// `forms`: the colours of each. The portrait is the head with all that is on it, and the parts named in `also`.
function family(name, parts, forms, { motions = hopping, also = [] } = {}) {
  const looks = forms.map((colors, i) => ({ ...colors, form: i + 1 }));
  const inForm = (look, draw) => a => {
    const usual = { ...P };
    Object.assign(P, look);
    draw(a);
    Object.assign(P, usual);
  };
  const chosen = { form: 1 };
  const own = parts.map(one => ({ ...one, draw: a => inForm(looks[chosen.form - 1], one.draw)(a) }));
  body(name, own, { motions, palette: chosen, skins: { second: { form: 2 }, third: { form: 3 } } });
  for (const look of looks) {
    const seen = parts.filter(one => (['Head', ...also].includes(one.name) || one.parent === 'Head') && !one.blinks && (one.name !== 'Crown' || look.form === 3));
    piece(`pet-${name}-${look.form}`, inForm(look, a => seen.forEach(one => one.draw(a))), { pixels: 1.25 });
  }
}

/* Pip, the swallow that everybody begins with */
const swallow = bodyCalled('swallow');
family('pip', [...swallow.parts.slice(0, 3), scarf(22, -150), ...swallow.parts.slice(3), crown(56, -246)], [{}, { accent: K.red }, { accent: '#8048C0' }], { motions: swallow.motions });

/* Mochi, the rabbit from the moon */
const longEar = (x, lean, color) => a => {
  const at = points => turned(moved(S(points), x, 0), lean, x, -214);
  a.solid(at('-16,-208! -26,-262 -4,-316 22,-268 18,-208!'), color(), { shade: [5, 5] });
  a.fill(at('-5,-226! -11,-262 -3,-294 9,-264 7,-226!'), '#F7A8B8');
};
family('mochi', [
  ...onPaws(a => a.solid(unite(circle(-70, -48, 22), circle(-62, -62, 15), circle(-80, -36, 14)), P.belly, { shade: [5, 5] })),
  ear('EarFar', 56, longEar(56, 16, () => far(P.fur)), 0.5),
  ear('EarNear', -4, longEar(-4, -14, () => P.fur), 0.5),
  part('Head', 'Body', [20, -116], a => {
    a.solid(skull, P.fur, lit);
    a.fill(cut(circle(38, -204, 13), circle(44, -208, 11)), K.gold);
    face(a, -166);
    muzzle(a, -152, '#E8708A');
  }),
  closed(-166, 'fur'),
  crown(28, -228),
], [
  { fur: '#FBF1E2', belly: '#FFFFFF' },
  { fur: '#FFD3DE', belly: '#FFF6F0', accent: '#2FA6A0' },
  { fur: '#D9CCFA', belly: '#FFF8E8', accent: '#E85A9A' },
]);

/* Puddle, a frog under a lotus leaf */
const FROG_EYES = [[-2, 12, 15], [68, 11, 14]];
family('puddle', [
  ...onPaws(a => a.solid(S('-30,-70 -74,-66 -84,-26 -96,-2! -40,0!'), far(P.fur), { shade: [5, 5] })),
  part('Head', 'Body', [20, -116], a => {
    const head = unite(S('28,-206 94,-188 112,-146 84,-112 26,-104 -38,-112 -60,-146 -42,-188'), circle(-4, -194, 30), circle(66, -194, 28));
    a.solid(head, P.fur, lit);
    a.fill(both(head, ellipse(36, -106, 72, 30)), P.belly);
    for (const [x] of FROG_EYES) a.fill(circle(x, -192, 20), P.belly);
    for (const [x, rx, ry] of FROG_EYES) eye(a, x, -192, rx, ry);
    a.line(open('-8,-150 36,-134 82,-150'), K.ink, 6);
    for (const x of [-28, 94]) a.fill(ellipse(x, -152, 11, 8), K.blush, { op: 0.8 });
  }),
  closed(-192, 'belly', FROG_EYES),
  ear('EarNear', 28, a => {
    a.line(open('26,-246 30,-262 42,-270'), K.ink, 14);
    a.line(open('26,-246 30,-262 42,-270'), '#3E8E56', 6);
    a.solid(S('-52,-222! -22,-246 28,-254 78,-244 104,-220! 66,-226 28,-218! -12,-226'), '#3FA777', { ink: 10, shade: [4, 4], light: [3, 4] });
  }),
  crown(24, -248),
], [
  { fur: '#8FD068', belly: '#F4F6C8' },
  { fur: '#62BCE8', belly: '#E8F8F8', accent: '#F59A38' },
  { fur: '#F6CB52', belly: '#FFF6D8', accent: '#D13822' },
]);

/* Quill, an owl who has read everything */
family('quill', [
  ...onPaws(
    a => a.solid(polygon('-40,-62 -100,-44 -82,-32 -94,-14 -34,-22'), far(P.fur), { shade: 0 }),
    a => [[18, -72], [40, -66], [26, -46]].forEach(([x, y]) => a.line(open(`${x - 7},${y} ${x},${y + 7}! ${x + 7},${y}`), P.fur, 4)),
  ),
  part('Wing', 'Body', [-18, -96], a => a.solid(S('-14,-100 4,-70 -16,-34 -56,-20! -58,-70'), far(P.fur), { ink: 11, light: [3, 4] })),
  part('Head', 'Body', [20, -116], a => {
    a.solid(unite(skull, S('-46,-196! -58,-250! -4,-228!'), S('56,-226! 104,-248! 96,-190!')), P.fur, lit);
    a.fill(unite(circle(10, -168, 36), circle(68, -168, 30)), P.belly);
    face(a, -168, [[14, 13, 16], [68, 11, 15]]);
    for (const [x, r] of [[12, 27], [68, 23]]) a.line(circle(x, -168, r), K.gold, 5);
    a.solid(S('33,-150! 53,-150! 44,-126!'), '#F59A38', { ink: 6, shade: [2, 2] });
  }),
  closed(-168, 'belly', [[14, 13, 16], [68, 11, 15]]),
  crown(24, -228),
], [
  { fur: '#A87852', belly: '#F7E9CB' },
  { fur: '#6670C4', belly: '#E8E8FA', accent: '#F2B944' },
  { fur: '#EEF0F8', belly: '#FFE9B8', accent: '#3B74C8' },
]);

/* Pebble, a turtle with a teapot's lid for a shell */
family('pebble', [
  part('Tail', 'Body', [-96, -34], a => a.solid(S('-90,-46! -134,-46! -92,-22!'), P.fur, { shade: 0, ink: 11 }), { loose: 0.5 }),
  paw('LegFar', 34, () => far(P.fur)),
  paw('LegBack', -72, () => P.fur),
  part('Body', null, [-20, -50], a => {
    const shell = S('-112,-38! -98,-108 -36,-144 30,-110 50,-38!');
    a.solid(circle(-38, -150, 14), K.gold, { ink: 10, shade: [3, 3] });
    a.solid(shell, P.shell, lit);
    a.line(open('-94,-72 -74,-92 -56,-72 -36,-92 -16,-72 4,-92'), P.belly, 7);
    a.solid(rect(-120, -48, 178, 24, 12), P.belly, { ink: 10, shade: [0, 6] });
  }),
  paw('LegNear', -6, () => P.fur, 38),
  scarf(44, -76),
  part('Head', 'Body', [44, -80], a => {
    a.solid(S('62,-190 112,-174 128,-130 106,-90 60,-80 16,-92 0,-132 16,-174'), P.fur, lit);
    eye(a, 58, -136, 10, 14);
    eye(a, 102, -137, 8.5, 13);
    a.fill(ellipse(36, -114, 12, 7), K.blush, { op: 0.75 });
    a.line(open('68,-112 81,-104 94,-113'), K.ink, 5);
  }),
  closed(-136, 'fur', [[58, 10, 14], [102, 8.5, 13]]),
  crown(64, -186),
], [
  { fur: '#B8D484', belly: '#F7E9CB', shell: '#9A6238' },
  { fur: '#8FDCC4', belly: '#FFF8E8', shell: '#3B74C8', accent: '#D13822' },
  { fur: '#F0D88C', belly: '#FFF8E8', shell: '#2E8A6A', accent: '#8048C0' },
], { also: ['Body', 'LegFar', 'LegBack', 'LegNear'] });

/* Cinder, a fox whose tail burns */
family('cinder', [
  ...onPaws(a => {
    const tail = S('-44,-26! -110,-34 -144,-90 -124,-140! -116,-118! -96,-180! -72,-124 -76,-84 -42,-64!');
    a.solid(tail, P.fur, lit);
    a.fill(both(tail, polygon('-160,-84 -124,-100 -112,-78 -96,-104 -60,-96 -60,-200 -160,-200')), P.flame);
  }),
  ear('EarFar', 72, pointedEar(72, -284, () => far(P.fur))),
  ear('EarNear', -14, pointedEar(-14, -288, () => P.fur)),
  part('Head', 'Body', [20, -116], a => {
    const head = S('24,-230 82,-212 100,-172! 118,-146! 80,-116 24,-104 -34,-114 -74,-146! -54,-170! -36,-212');
    a.solid(head, P.fur, lit);
    a.fill(both(head, S('-80,-148! -10,-152 44,-160! 84,-152 124,-148! 90,-96 -40,-96')), P.belly);
    a.fill(S('42,-220! 52,-202 42,-190 32,-202'), P.flame);
    face(a, -170);
    muzzle(a, -152, K.ink);
  }),
  closed(-170, 'fur'),
  crown(30, -226),
], [
  { fur: '#F08A3C', belly: '#FFF3DC', flame: '#FFD95A' },
  { fur: '#E0503C', belly: '#FFF3DC', flame: '#FFD95A', accent: '#4D58AA' },
  { fur: '#F6F0EA', belly: '#FFD8D0', flame: '#58B8FF', accent: '#D13822' },
]);

/* Smudge, a cat that fell into the ink */
family('smudge', [
  ...onPaws(a => {
    a.solid(S('-46,-24! -100,-40 -118,-90 -104,-130! -84,-122! -92,-88 -80,-58 -44,-50!'), P.fur, { shade: [5, 5] });
    a.solid(S('-108,-124 -108,-156 -78,-184! -74,-150 -82,-120'), P.belly, { ink: 11, shade: [4, 4] });
  }),
  ear('EarFar', 72, pointedEar(72, -262, () => far(P.fur))),
  ear('EarNear', -16, pointedEar(-16, -266, () => P.fur)),
  part('Head', 'Body', [20, -116], a => {
    a.solid(skull, P.fur, lit);
    a.fill(both(skull, S('44,-200! 60,-156 92,-128 44,-96 -4,-128 28,-156')), P.belly);
    for (const [x, rx, ry] of EYES) a.fill(ellipse(x, -168, rx + 5, ry + 3), K.gold);
    face(a, -168);
    muzzle(a, -150, '#E8708A');
    for (const y of [-150, -138]) a.line(open(`-30,${y}! -72,${y * 1.4 + 56}!`), K.white, 4);
  }),
  closed(-168, 'fur', EYES.map(([x, rx, ry]) => [x, rx + 4, ry + 2])),
  crown(28, -228),
], [
  { fur: '#55508E', belly: '#F0ECF8' },
  { fur: '#2E7C8A', belly: '#E8F8F4', accent: '#F2B944' },
  { fur: '#8A48B0', belly: '#FFE9F4', accent: '#35D0C4' },
]);

/* Nimbus, a dragon that was a kite */
const antler = (x, color) => a => a.solid(moved(S('-8,-214! -22,-250! -46,-258! -42,-274! -28,-268! -32,-296! -14,-296! 14,-220!'), x, 0), color, { ink: 10, shade: [3, 3] });
family('nimbus', [
  part('Tail', 'Body', [-46, -60], a => {
    a.solid(unite(circle(-150, -150, 22), circle(-128, -166, 19), circle(-166, -128, 16)), K.white, { ink: 11, shade: [5, 5] });
    a.solid(S('-40,-24! -104,-26 -146,-72 -146,-142! -116,-88 -88,-70 -42,-84!'), P.fur, lit);
  }, { loose: 0.8 }),
  paw('LegFar', 40, () => far(P.fur)),
  torso(a => [-78, -58, -38].forEach(y => a.line(open(`6,${y} 28,${y + 5} 52,${y}`), far(P.belly), 3))),
  part('Wing', 'Body', [-34, -88], a => a.solid(S('-28,-84! -58,-150 -116,-170! -102,-138! -118,-120! -92,-106! -94,-84!'), P.mane, { ink: 11, light: [3, 4], shade: [5, 5] })),
  paw('LegNear', -4, () => P.fur),
  scarf(12, -106),
  ear('EarFar', 68, antler(68, far(K.gold)), 0.1),
  part('Head', 'Body', [20, -116], a => {
    a.solid(polygon('0,-226 -58,-234 -46,-206 -88,-192 -60,-170 -86,-140 -48,-136 -52,-108 0,-120'), P.mane, { shade: [5, 5] });
    const head = unite(skull, ellipse(76, -138, 48, 32));
    a.solid(head, P.fur, lit);
    a.fill(both(head, ellipse(70, -108, 66, 26)), P.belly);
    face(a, -176);
    for (const x of [88, 108]) a.fill(ellipse(x, -150, 3.5, 5), K.ink);
    a.line(open('44,-134 70,-126 108,-132'), K.ink, 5);
    a.fill(polygon('58,-128 70,-126 63,-114'), K.white);
  }),
  ear('EarNear', 0, antler(0, K.gold), 0.1),
  closed(-176, 'fur'),
  crown(34, -228),
], [
  { fur: '#6CCFC0', belly: '#FFF3D0', mane: '#F59A38' },
  { fur: '#F2788A', belly: '#FFF3D0', mane: '#FFE08A', accent: '#4D58AA' },
  { fur: '#FFE9A6', belly: '#FFFFFF', mane: '#35D0C4', accent: '#D13822' },
]);

/* Where a pet stands on its screens: a hill under the moon */
pic('pet-stage', [936, 380], [470, 40, 40, 130], a => {
  const card = rect(3, 3, 930, 374, 30);
  a.fill(card, { lin: [0, 0, 0, 380], stops: [[0, '#1B1F48'], [1, '#3A3C86']] });
  a.fill(both(card, circle(210, 170, 250)), { rad: [210, 170, 250], stops: [[0, '#FFE9B8', 0.5], [1, '#FFE9B8', 0]] });
  a.fill(circle(210, 170, 128), '#FFF0C8', { op: 0.22 });
  for (const [x, y, r] of [[44, 60, 4], [86, 30, 2.5], [30, 170, 3], [366, 46, 4], [396, 130, 2.5], [330, 24, 2]]) a.fill(circle(x, y, r), COLOR.paperLit, { op: 0.85 });
  a.fill(both(card, S('-20,400! -20,300! 90,274 250,286 400,336 468,400!')), '#262C66');
  a.fill(both(card, ellipse(200, 392, 250, 96)), '#2F5E72');
  a.line(card, COLOR.ink, 6);
});
