// Blot, a drop of spilt ink, and its kin. A slip of paper tells which kind it is, and so does what grows on its head.
const { body, lids, S, open, circle, ellipse, spiked, rect, both, cut, moved, turned, mix, INK } = require('art')(module);
const C = { ink: '#6C5FD0', lit: '#A79CF4', deep: '#5245AE', glint: '#D9D2FF', tip: 'drop', tag: '#F7E3B4', word: '#DB4429', eye: '#FFF8E8' };
const shine = () => ({ light: [4, 6], bright: C.lit, dark: C.deep });

const tips = {
  drop: a => a.solid(S('-44,-146! -34,-176 -26,-196 -46,-222! -4,-220 26,-196 36,-146! -4,-130'), C.ink, shine()),
  // the nib of who corrects others
  nib: a => {
    a.solid(S('-44,-140! -32,-176 -20,-196! 16,-196! 28,-176 36,-140! -4,-128'), C.ink, shine());
    a.solid(S('-30,-192! -34,-222 -2,-284! 30,-222 26,-192!'), '#DCE6F2', { light: [4, 5], shade: [8, 4] });
    a.line(open('-2,-270! -2,-228!'), INK, 5);
    a.fill(circle(-2, -222, 6), INK);
  },
  ice: a => {
    for (const [x, h, lean] of [[-34, 62, -24], [30, 56, 26], [-2, 92, -4]])
      a.solid(turned(S(`${x - 17},-136! ${x - 18},${-150 - h * 0.5} ${x},${-150 - h}! ${x + 18},${-150 - h * 0.5} ${x + 17},-136!`), lean, x, -136), '#D8F2FF', { shade: [8, 3], dark: '#8CBEE8', light: [4, 4], bright: '#FFFFFF' });
  },
  // dried out: it has begun to peel
  peel: a => {
    a.solid(S('-46,-142! -40,-186 -66,-214! -20,-206 0,-176! 14,-214 52,-226! 40,-190 38,-142! -4,-128'), C.ink, shine());
    for (const line of ['-24,-168! -10,-152! -18,-138!', '22,-176! 14,-154! 22,-142!']) a.line(open(line), C.deep, 6);
  },
  moon: a => {
    const crescent = cut(circle(0, -206, 52), circle(22, -220, 44));
    a.solid(S('-30,-140! -22,-164! 18,-164! 26,-140! -2,-130'), C.ink, shine());
    a.under(crescent);
    a.fill(crescent, { rad: [-24, -200, 60], stops: [[0, '#FFFDE8'], [1, '#FFD76A']] });
  },
  star: a => {
    a.line(open('-4,-140 -14,-176 2,-200'), INK, 24);
    a.line(open('-4,-140 -14,-176 2,-200'), C.ink, 11);
    const star = spiked(4, -226, 5, 48, 22);
    a.under(star);
    a.fill(star, { rad: [4, -226, 48], stops: [[0, '#FFFFFF'], [0.5, '#FFE88A'], [1, '#F2A63A']] });
  },
  straw: a => {
    for (const lean of [-34, -16, 2, 20, 38]) a.solid(turned(S('-12,-130! -10,-190 -2,-216! 8,-190 6,-130!'), lean, -2, -130), C.lit, { ink: 10, shade: [4, 2], dark: C.deep });
    a.solid(S('-42,-152! -2,-144 38,-152! 34,-128! -2,-120 -38,-128!'), C.word, { ink: 9, shade: [0, 6] });
  },
  horns: a => {
    for (const side of [-1, 1]) a.solid(S(`${46 * side - 2},-128! ${56 * side - 2},-176 ${88 * side - 2},-206! ${30 * side - 2},-200 ${6 * side - 2},-146!`), C.ink, shine());
  },
};
const foot = (name, x, color, more) => ({ name, parent: 'Body', pivot: [x, -14], draw: a => a.solid(moved(S('-20,-20 10,-22 34,-8 26,4 -18,4 -28,-8'), x, 0), color(), { shade: 0, ...more }) });

body('blot', [
  foot('FootFar', 34, () => mix(C.deep, INK, 0.2)),
  { name: 'Tip', parent: 'Body', loose: 0.5, pivot: [-6, -150], draw: a => tips[C.tip](a) },
  {
    name: 'Body',
    parent: null,
    pivot: [0, -10],
    draw: a => {
      const b = S('0,-168 52,-146 92,-96 98,-46 66,-8 0,0 -66,-8 -98,-46 -92,-96 -52,-146');
      a.under(b);
      a.fill(b, C.ink);
      a.fill(cut(b, moved(b, -12, -14)), C.deep);
      a.fill(both(cut(b, moved(b, 7, 9)), rect(-120, -180, 140, 130)), C.lit);
      a.fill(S('-66,-104 -56,-124 -38,-130 -46,-110 -58,-96'), C.glint);
      a.fill(both(b, S('-30,-34 10,-44 60,-38 76,-16 40,10 -10,8 -36,-8')), mix(C.ink, C.lit, 0.4));
    },
  },
  {
    name: 'Face',
    parent: 'Body',
    pivot: [30, -80],
    draw: a => {
      a.solid(ellipse(4, -86, 21, 25), C.eye, { ink: 8, shade: [4, 4], dark: '#CFC8E8' });
      a.solid(ellipse(62, -86, 18, 23), C.eye, { ink: 8, shade: [4, 4], dark: '#CFC8E8' });
      a.fill(ellipse(12, -82, 10, 14), INK);
      a.fill(ellipse(67, -82, 9, 13), INK);
      a.fill(circle(15, -88, 4), '#FFFFFF');
      a.fill(circle(70, -88, 4), '#FFFFFF');
      a.line(open('-18,-116 0,-118 20,-106'), INK, 8);
      a.line(open('48,-106 66,-118 82,-114'), INK, 8);
      a.fill(S('16,-48! 36,-44 58,-48! 52,-30 36,-24 22,-32'), INK);
      a.fill(S('24,-47! 34,-45! 29,-35!'), '#FFFFFF');
    },
  },
  lids('Face', () => C.ink, [[4, -86, 22, 26], [62, -86, 19, 24]]),
  {
    name: 'Tag',
    parent: 'Body',
    loose: 1,
    pivot: [-52, -128],
    draw: a => {
      a.solid(S('-74,-132! -36,-140! -30,-92 -40,-58! -72,-56! -80,-92'), C.tag, { ink: 8, shade: [5, 5] });
      if (C.tip === 'nib') return a.line(open('-66,-96! -56,-78! -42,-120!'), C.word, 8); // it has marked itself
      a.line(open('-58,-124 -54,-100'), C.word, 6);
      a.line(open('-68,-108 -44,-112'), C.word, 6);
      a.line(open('-62,-86 -56,-74 -48,-88'), C.word, 6);
    },
  },
  foot('FootNear', -30, () => mix(C.ink, C.deep, 0.6), { light: [3, 4] }),
], {
  palette: C,
  portrait: ['Tip', 'Body', 'Face', 'Tag'],
  skins: {
    red: { ink: '#E0402E', lit: '#FF9A7E', deep: '#A8242C', glint: '#FFE0D4', tip: 'nib' },
    frost: { ink: '#62B4E6', lit: '#C4EEFF', deep: '#3A80C0', glint: '#FFFFFF', tip: 'ice', word: '#3A80C0' },
    dust: { ink: '#D89A4A', lit: '#F7D08C', deep: '#A4682E', glint: '#FFF0CC', tip: 'peel', word: '#8C4A2C' },
    moon: { ink: '#5A6488', lit: '#A8B6DA', deep: '#3C4468', glint: '#E8EEFF', tip: 'moon', word: '#5A6488' },
    star: { ink: '#3C3A9E', lit: '#8C8AF0', deep: '#26246E', glint: '#FFE88A', tip: 'star', word: '#D08A1E' },
    straw: { ink: '#E4C684', lit: '#FBE9BC', deep: '#B08C48', glint: '#FFF8E4', tip: 'straw', word: '#B8482F' },
    night: { ink: '#3E3658', lit: '#8478B4', deep: '#28223E', glint: '#B8ACE0', tip: 'horns', eye: '#FFE9A0' },
  },
  motions: {
    idle: { time: 1.2, loop: true, poses: { 0: { Tip: -8 }, 0.5: { Tip: 10, Tag: 6, swell: 0.03 } } },
    run: {
      time: 0.5,
      loop: true,
      poses: { 0: { Tip: 14, Tag: -8, swell: -0.1 }, 0.5: { Tip: -22, Tag: 14, FootNear: 24, FootFar: 24, lift: 50, swell: 0.05 } },
    },
    attack1: {
      time: 0.5,
      poses: { 0: {}, 0.35: { Body: -8, Tip: -16, swell: -0.18 }, 0.55: { Body: 16, Tip: -30, FootNear: 30, FootFar: 30, lift: 60, swell: 0.1 }, 0.75: { swell: -0.12 }, 1: {} },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -14, Tip: -24, Tag: -20, swell: -0.1 }, 1: {} } },
    stun: { time: 1.1, loop: true, poses: { 0: { Body: 6, Tip: 20, Face: -8, swell: -0.05 }, 0.5: { Body: -6, Tip: -20, Face: 8, swell: -0.05 } } },
    fall: { time: 0.45, poses: { 0: { swell: 0.08 }, 1: { Tip: 50, Tag: -30, swell: -0.72 } } },
  },
});
