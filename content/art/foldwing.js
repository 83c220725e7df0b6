// Foldwing, a letter that folded itself, and its kin. What each carries tells how it was sent.
const { body, S, open, polygon, circle, rect, INK } = require('art')(module);
const C = { page: '#FBEBD8', lit: '#FFFBF0', mid: '#EBC4B2', fold: '#D9A79C', far: '#C9A9B8', farFold: '#A98AA6', mark: '#E65A41', markLit: '#F58C6E', carries: null };
const sheet = (a, outline, ...folds) => {
  a.under(polygon(outline));
  a.fill(polygon(outline), folds[0]);
  for (const [points, color] of folds.slice(1)) a.fill(polygon(points), color);
};
const carried = {
  // sealed, stamped and in a hurry
  post: a => {
    a.solid(S('-6,-96! 42,-96! 46,-62 40,-40! -4,-40! -10,-62'), '#A8653A', { ink: 10, shade: [5, 6] });
    a.solid(circle(18, -68, 13), '#D8304A', { ink: 8, light: [2, 3], shade: [3, 4] });
  },
  ice: a => {
    for (const [x, h] of [[-26, 34], [0, 58], [26, 40]]) a.solid(S(`${x - 12},-104! ${x + 12},-104! ${x + 2},${-96 + h}! ${x - 2},${-96 + h}!`), '#E4F8FF', { ink: 9, shade: [4, 2], dark: '#8CC4EC' });
  },
  // a cup, in case somebody has water
  cup: a => {
    a.line(open('6,-100! 6,-76!'), INK, 8);
    a.solid(S('-18,-78! 30,-78! 24,-44 14,-36! -2,-36! -12,-44'), '#5E9AB0', { ink: 9, light: [3, 3], shade: [5, 5] });
  },
  // the lantern with which it rose
  lantern: a => {
    const lamp = S('-18,-76! 30,-76! 44,-46 30,-16! -18,-16! -32,-46');
    a.line(open('6,-104! 6,-80!'), INK, 8);
    a.under(lamp, 10);
    a.fill(lamp, { rad: [6, -46, 42], stops: [[0, '#FFFBE0'], [0.5, '#FFD070'], [1, '#F08A3A']] });
    a.line(open('-28,-46 6,-42 40,-46'), '#D9823A', 3);
    for (const y of [-82, -20]) a.solid(rect(-14, y, 40, 10, 4), '#B8482F', { ink: 7, shade: 0 });
  },
};

const flying = {
  idle: { time: 0.7, loop: true, poses: { 0: { WingNear: 24, WingFar: 18, Tail: -4 }, 0.45: { WingNear: -34, WingFar: -28, Tail: 6, lift: 12 } } },
  run: { time: 0.4, loop: true, poses: { 0: { WingNear: 34, WingFar: 26, Tail: -6 }, 0.4: { WingNear: -50, WingFar: -40, Tail: 6, lift: 16 } } },
  attack1: {
    time: 0.5,
    poses: { 0: {}, 0.35: { Body: -22, WingNear: 40, WingFar: 30, lift: 40 }, 0.55: { Body: 26, WingNear: -56, WingFar: -46, lift: -36 }, 1: {} },
  },
  hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -24, Head: -12, WingNear: 44, WingFar: -30, Tail: -20 }, 1: {} } },
  stun: { time: 0.9, loop: true, poses: { 0: { Body: 10, Head: 14, WingNear: 20, WingFar: 10, lift: -20 }, 0.5: { Body: -10, Head: -14, WingNear: -24, WingFar: -14, lift: -26 } } },
  fall: { time: 0.45, poses: { 0: { Body: -20, WingNear: 40, WingFar: 20 }, 1: { Body: 32, Head: 18, WingNear: -58, WingFar: -30, Tail: -16, lift: -86 } } },
};

body('foldwing', [
  { name: 'WingFar', parent: 'Body', pivot: [14, -150], draw: a => sheet(a, '0,-150 44,-262 128,-292 104,-226 120,-196 40,-136', C.far, ['0,-150 128,-292 104,-226 40,-136', C.farFold]) },
  { name: 'Tail', parent: 'Body', loose: 0.6, pivot: [-40, -132], draw: a => sheet(a, '-30,-146 -138,-150 -112,-128 -130,-104 -28,-116', C.mid, ['-30,-146 -138,-150 -112,-128 -28,-130', C.page]) },
  { name: 'Load', parent: 'Body', loose: 0.7, pivot: [6, -104], draw: a => C.carries && carried[C.carries](a) },
  { name: 'Body', parent: null, pivot: [0, -130], draw: a => sheet(a, '-48,-150 18,-176 62,-140 8,-84 -40,-104', C.page, ['-40,-104 62,-140 8,-84', C.fold], ['-48,-150 18,-176 10,-128', C.lit]) },
  {
    name: 'Head',
    parent: 'Body',
    pivot: [36, -158],
    draw: a => {
      sheet(a, '20,-180 36,-236 58,-200 96,-226 100,-178 150,-152 88,-126 34,-136', C.page,
        ['34,-136 100,-160 150,-152 88,-126', C.fold], ['20,-180 36,-236 58,-200', C.mark], ['58,-200 96,-226 100,-178', C.mark], ['66,-206 96,-226 98,-200', C.markLit]);
      a.fill(polygon('60,-178 92,-170 88,-150 66,-154'), INK);
      a.fill(polygon('72,-170 86,-166 84,-156 74,-158'), '#FFC94E');
    },
  },
  {
    name: 'WingNear',
    parent: 'Body',
    pivot: [-10, -146],
    draw: a => {
      sheet(a, '14,-146 -34,-272 -142,-318 -120,-244 -156,-214 -112,-190 -122,-154 -30,-128', C.page,
        ['14,-146 -34,-272 -142,-318 -90,-214', C.lit], ['14,-146 -120,-244 -156,-214 -112,-190', C.mid], ['14,-146 -112,-190 -122,-154 -30,-128', C.fold]);
      a.line(open('-30,-262! -2,-176! 14,-146'), C.mark, 6);
    },
  },
], {
  palette: C,
  portrait: ['Head'],
  skins: {
    nightmail: { page: '#6A7CC8', lit: '#A4B4F0', mid: '#566AB4', fold: '#3E4C92', far: '#46549A', farFold: '#364280', mark: '#F2B944', markLit: '#FFE08A', carries: 'post' },
    snow: { page: '#EAF6FF', lit: '#FFFFFF', mid: '#C2DEF4', fold: '#94BCE0', far: '#A8C8E4', farFold: '#86A8CC', mark: '#5AA8E0', markLit: '#9AD4F8', carries: 'ice' },
    parched: { page: '#EBC07A', lit: '#FADCA0', mid: '#D09A56', fold: '#AA7038', far: '#B08048', farFold: '#8E6238', mark: '#8A3A2A', markLit: '#B8603C', carries: 'cup' },
    late: { page: '#8A5C94', lit: '#C896CC', mid: '#74487E', fold: '#54305E', far: '#5E3868', farFold: '#45284E', mark: '#E8584A', markLit: '#FF9A80', carries: 'post' },
    wish: { page: '#FFE9A8', lit: '#FFFBE4', mid: '#F6C878', fold: '#E09A4E', far: '#D8A860', farFold: '#B88648', mark: '#D8447E', markLit: '#F58CB0', carries: 'lantern' },
  },
  motions: flying,
});

module.exports = { flying };
