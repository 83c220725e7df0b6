// The seven gods of the raids: a mask and a robe that float before what each rules. They share their bones and motions.
const { body, S, open, polygon, circle, rect, mirrored, turned, both, mix, INK } = require('art')(module);
const times = (n, make) => Array.from({ length: n }, (_, i) => make(i));
const star = (x, y, outer, inner, points) =>
  polygon(times(points * 2, i => `${x + Math.sin((i * Math.PI) / points) * (i % 2 ? inner : outer)},${y - Math.cos((i * Math.PI) / points) * (i % 2 ? inner : outer)}`).join(' '));

const around = (count, shape) => times(count, i => turned(shape, -110 + (220 * i) / (count - 1), 0, -400));
const halos = {
  flames: () => around(9, S('0,-720! 44,-640 30,-580 0,-566 -34,-584 -40,-630 -14,-664')),
  waves: () => around(7, S('-50,-570! -50,-650 6,-700 62,-668! 16,-650 14,-610 56,-570!')),
  leaves: () => around(9, S('20,-720! 36,-640 0,-570! -30,-650')),
  drums: () => around(7, circle(0, -630, 46)),
  rays: () => around(13, polygon('0,-720 28,-570 -28,-570')),
  tails: () => around(7, S('0,-730! 56,-650 40,-540 0,-440! -44,-540 -52,-650')),
  blades: () => around(8, polygon('0,-740 22,-690 16,-560 -16,-560 -22,-690')),
};
const crests = {
  horn: S('40,-540! 62,-590 60,-650! 110,-590 96,-516!'),
  ear: S('26,-548! 96,-664! 116,-570 100,-500!'),
  fin: S('96,-510! 176,-560! 160,-500 184,-456! 104,-430!'),
};
const gods = {
  fire: ['#D8432A', '#FFB84A', '#FFE6C0', 'flames', 'horn'],
  water: ['#2F72C8', '#7FDCF0', '#EAF8FF', 'waves', 'fin'],
  wind: ['#2F9A6E', '#BFF0A0', '#F2FBE0', 'leaves', 'fin'],
  thunder: ['#54489E', '#FFD84A', '#DCD8FF', 'drums', 'horn'],
  sand: ['#B5793A', '#FFE08A', '#F7E9CB', 'rays', 'fin'],
  fox: ['#C8407A', '#FFF0E0', '#FFFFFF', 'tails', 'ear'],
  wrath: ['#33244A', '#FF5A5A', '#E5605A', 'blades', 'horn'],
};
const floating = {
  idle: { time: 2.2, loop: true, poses: { 0: {}, 0.5: { lift: 20, Halo: 4, Head: -2, ArmNear: -8, ArmFar: 8 } } },
  run: { time: 1, loop: true, poses: { 0: { Body: 6, ArmNear: 12, ArmFar: 12 }, 0.5: { Body: 8, lift: 16, Halo: -5, ArmNear: 20, ArmFar: 20 } } },
  attack1: { time: 0.6, poses: { 0: {}, 0.35: { Body: -8, lift: 40, ArmNear: -70, ArmFar: 70, Halo: -12 }, 0.55: { Body: 10, ArmNear: 20, ArmFar: -20, Halo: 12 }, 1: {} } },
  hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -6, Head: -8 }, 1: {} } },
  stun: { time: 1.3, loop: true, poses: { 0: { Head: 10, ArmNear: 24, ArmFar: -24 }, 0.5: { Head: -10, ArmNear: 28, ArmFar: -28 } } },
  fall: { time: 0.8, poses: { 0: {}, 1: { lift: -60, Body: 14, Head: 26, Halo: 30, ArmNear: 40, ArmFar: -40 } } },
};
for (const [name, [robe, accent, face, halo, crest]] of Object.entries(gods)) {
  const pair = shape => [shape, mirrored(shape, -1, 1, 0, 0)];
  const arm = side => a => {
    const of = shape => mirrored(shape, side, 1, 0, 0);
    a.solid(of(circle(226, -282, 30)), face, { shade: [5, 5] });
    a.solid(of(S('60,-372! 140,-352 214,-322! 206,-230 176,-160! 110,-220 60,-280!')), robe, { light: [4, 6] });
    a.line(of(open('204,-314 196,-232 174,-178')), accent, 14);
  };
  body('god-' + name, [
    { name: 'Halo', parent: 'Body', pivot: [0, -400], draw: a => {
      a.line(circle(0, -400, 200), INK, 24);
      a.line(circle(0, -400, 200), mix(accent, robe, 0.4), 12);
      for (const shape of halos[halo]()) a.solid(shape, accent, { light: [4, 4], dark: mix(accent, robe, 0.55) });
    } },
    { name: 'ArmFar', parent: 'Body', pivot: [-76, -336], draw: arm(-1) },
    { name: 'ArmNear', parent: 'Body', pivot: [76, -336], draw: arm(1) },
    { name: 'Body', parent: null, pivot: [0, -220], draw: a => {
      const gown = S('-84,-384! 84,-384! 112,-260 124,-140 84,-76! 56,-112! 10,-30! -30,-104! -96,-54! -122,-140 -110,-260');
      a.solid(gown, robe, { light: [5, 6], shade: [16, 10] });
      a.fill(polygon('-62,-380 62,-380 0,-268'), '#F7E9CB');
      a.line(polygon('-62,-380 62,-380 0,-268'), accent, 12);
      a.solid(both(gown, rect(-140, -252, 280, 44)), accent, { ink: 7, shade: [0, 8] });
      a.solid(circle(0, -230, 32), face, { ink: 8, shade: [5, 5] });
    } },
    { name: 'Head', parent: 'Body', pivot: [0, -370], draw: a => {
      a.solid(star(0, -464, 150, 122, 11), mix(robe, INK, 0.3), { light: [4, 5] });
      for (const shape of pair(crests[crest])) a.solid(shape, crest === 'ear' ? face : accent, { light: [3, 4] });
      a.solid(S('0,-566 84,-536 108,-456 72,-376 0,-346 -72,-376 -108,-456 -84,-536'), face, { light: [5, 6], shade: [10, 10] });
      for (const eye of pair(S('20,-452! 52,-478 88,-484! 74,-446 46,-438'))) a.fill(eye, INK);
      for (const x of [-52, 58]) a.fill(circle(x, -459, 10), accent);
      for (const mark of [...pair(open('22,-486 52,-506 80,-510')), ...pair(open('62,-420 88,-428'))]) a.line(mark, robe, 10);
      a.fill(S('0,-550! 13,-524 0,-504! -13,-524'), robe);
      a.fill(S('-40,-400! 0,-406 40,-400! 24,-378 0,-372 -24,-378'), INK);
      for (const fang of pair(polygon('14,-403 32,-401 24,-384'))) a.fill(fang, '#FFFFFF');
    } },
  ], { motions: floating });
}
