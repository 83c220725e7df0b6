// The shop's cards, banners and heaps of goods, and the altars of the draws.
const { pic, S, open, polygon, circle, ellipse, rect, plate, turned, moved, both, mix, COLOR: c } = require('art')(module);

const down = (from, to, ...colors) => ({ lin: [0, from, 0, to], stops: colors.map((color, i) => [i / (colors.length - 1), color]) });
const glow = (a, x, y, r, color, within) =>
  a.fill(within ? both(circle(x, y, r), within) : circle(x, y, r), { rad: [x, y, r], stops: [[0, color, 0.7], [1, color, 0]] });
const outline = corners => polygon(corners.join(' '));
const lacquer = '#B8302A', darkWood = '#6E2230';

pic('shop-card', [140, 140], [44, 44, 44, 48], a => {
  a.fill(rect(2, 2, 136, 136, 30), c.ink);
  a.fill(rect(6, 6, 128, 128, 26), '#B9935C');
  a.fill(rect(6, 6, 128, 118, 26), '#FFF8E6');
  a.line(rect(13, 13, 114, 104, 20), '#E6CF9F', 2.5);
});
pic('shop-shade', [140, 140], [44, 44, 44, 44], a => a.fill(rect(2, 2, 136, 136, 30), c.night0, { op: 0.55 }));
pic('shop-burst', [120, 120], null, a => {
  const points = [...Array(28)].map((_, i) => [Math.cos, Math.sin].map(f => 60 + f((i * Math.PI) / 14) * (i % 2 ? 45 : 54)).join() + '!');
  a.solid(S(points.join(' ')), c.vermilion, { ink: 7, shade: [4, 5] });
});
pic('pass-knot', [96, 96], null, a => {
  a.solid(circle(48, 47, 41), c.gold, { ink: 8, shade: [4, 6], light: [2, 3] });
  a.fill(circle(48, 47, 31), '#2C3370');
});

// --- An evening: sky, moon, hills and a string of lanterns, within a frame
function evening(a, [w, h], [high, low, lamp]) {
  const frame = rect(8, 8, w - 16, h - 16, 26);
  a.fill(rect(2, 2, w - 4, h - 4, 32), c.ink);
  a.fill(frame, down(0, h, high, mix(high, low, 0.45), low));
  for (let i = 0; i < (w * h) / 9000; i++) a.fill(circle(30 + ((i * 379) % (w - 60)), 24 + ((i * i * 53) % (h * 0.6)), 1.5 + (i % 3)), c.paperLit, { op: 0.45 });
  [0.66, 0.78, 0.9].forEach((level, n) => {
    const ridge = [...Array(9)].map((_, i) => `${(i * w) / 8},${h * level - Math.sin(i * 1.9 + n * 2.3) * h * 0.06 - (i % 2) * 14}`);
    a.fill(both(S(`-40,${h + 40}! -40,${h * level}! ${ridge.join(' ')} ${w + 40},${h * level}! ${w + 40},${h + 40}!`), frame), mix(low, c.night0, 0.35 + n * 0.22));
  });
  const sag = h * 0.12, first = h < 500 ? 0.56 : 0.01, x = t => w * (first + (0.99 - first) * t), y = t => 14 + sag * 4 * t * (1 - t), size = h < 500 ? 0.6 : 1.2;
  a.line(open([0, 0.25, 0.5, 0.75, 1].map(t => `${x(t)},${y(t)}`).join(' ')), c.ink, 3, { op: 0.7 });
  for (const t of [0.14, 0.32, 0.5, 0.68, 0.86]) {
    glow(a, x(t), y(t) + 24 * size, 70 * size, lamp, frame);
    a.solid(ellipse(x(t), y(t) + 24 * size, 18 * size, 22 * size), lamp, { ink: 4, shade: [4, 4] });
  }
  a.line(rect(14, 14, w - 28, h - 28, 21), c.gold, 3, { op: 0.7 });
}
const moods = {
  dusk: ['#2A1F5C', '#D9604A', '#FFC46A'],
  jade: ['#10304A', '#3FA777', '#E8FFC0'],
  plum: ['#2A1650', '#B05CC0', '#FFC2E0'],
  river: ['#141E5A', '#3F8BE0', '#CFF0FF'],
  gold: ['#4A1626', '#D98A2B', '#FFE9A8'],
};
for (const [name, mood] of Object.entries(moods)) pic('banner-' + name, [936, 340], null, a => evening(a, [936, 340], mood), { pixels: 0.7 });
for (const [name, mood] of Object.entries({ lots: moods.dusk, nest: moods.jade, screen: moods.plum }))
  pic('sky-' + name, [936, 1000], null, a => evening(a, [936, 1000], mood), { pixels: 0.5 });

// --- Heaps, from a few to a chest full
function ruby(a, x, y, r, tilt) {
  const cut = points => turned(outline(points.map(([u, v]) => [x + u * r, y + v * r])), tilt, x, y);
  const whole = cut([[-0.5, -0.75], [0.5, -0.75], [1, -0.1], [0, 1], [-1, -0.1]]);
  a.under(whole, 9);
  a.fill(whole, '#E23D6E');
  a.fill(cut([[-0.5, -0.75], [-0.3, -0.1], [-1, -0.1]]), '#F58BA8');
  a.fill(cut([[-0.5, -0.75], [0.5, -0.75], [0.3, -0.1], [-0.3, -0.1]]), '#FFC2D0');
  a.fill(cut([[0.3, -0.1], [1, -0.1], [0, 1]]), '#A8204E');
}
function coin(a, x, y, r, tilt) {
  a.solid(circle(x, y, r * 0.9), c.gold, { ink: 8, shade: [4, 6], light: [3, 4] });
  a.fill(turned(rect(x - r * 0.22, y - r * 0.22, r * 0.44, r * 0.44, 2), tilt, x, y), '#7A4A10');
}
function heap(a, piece, rows, r, foot) {
  for (let row = rows - 1; row >= 0; row--)
    for (let i = 0, n = rows - row; i < n; i++) piece(a, 130 + (i - (n - 1) / 2) * r * 1.45, foot - row * r * 1.05, r, ((i * 7 + row * 5) % 5) * 12 - 24);
}
const holders = [
  (a, piece) => piece(a, 130, 112, 70, -10),
  (a, piece) => heap(a, piece, 2, 54, 146),
  (a, piece) => heap(a, piece, 3, 44, 160),
  (a, piece) => {
    heap(a, piece, 3, 38, 124);
    a.solid(S('22,130! 238,130! 200,192 166,206! 94,206! 60,192'), '#3F6FB8', { light: [4, 5] });
    a.line(open('48,156! 130,166 212,156!'), c.paperLit, 6);
  },
  (a, piece) => {
    heap(a, piece, 3, 34, 104);
    a.solid(S('44,100! 216,100! 204,126! 232,176 196,208! 64,208! 28,176 56,126!'), '#7A4FB8', { light: [4, 5] });
    a.line(open('58,128! 130,136 202,128!'), c.gold, 9);
  },
  (a, piece) => {
    heap(a, piece, 4, 30, 128);
    a.solid(rect(22, 128, 216, 80, 12), lacquer, { light: [4, 5] });
    for (const x of [46, 194]) a.solid(rect(x, 128, 20, 80), c.gold, { ink: 5, shade: [4, 0] });
    a.solid(plate(106, 138, 48, 46, 9), c.gold, { ink: 5, shade: [3, 4] });
  },
];
holders.forEach((draw, i) => pic(`rubies-${i + 1}`, [260, 220], null, a => draw(a, ruby), { pixels: 1.25 }));
[1, 3, 5].forEach((holder, i) => pic(`coins-${i + 1}`, [260, 220], null, a => holders[holder](a, coin), { pixels: 1.25 }));

// --- Draws
pic('draw-back', [180, 236], null, a => {
  a.solid(rect(8, 6, 164, 220, 22), lacquer, { ink: 8, shade: [8, 8], light: [3, 4] });
  a.line(plate(24, 22, 132, 188, 14), c.gold, 4);
  for (let i = 0; i < 4; i++) a.solid(turned(S('90,116! 90,68! 122,92!'), i * 90, 90, 116), i % 2 ? c.paperLit : c.gold, { ink: 5, shade: 0 });
});
function egg(a, x, y, s, color) {
  const shell = S([[0, -100], [58, -46], [76, 34], [0, 100], [-76, 34], [-58, -46]].map(([u, v]) => `${x + u * s},${y + v * s}`).join(' '));
  a.solid(shell, c.paperLit, { shade: [14 * s, 12 * s] });
  for (const [u, v, r] of [[-30, -30, 16], [30, 14, 22], [-22, 52, 13], [18, -56, 10]]) a.fill(circle(x + u * s, y + v * s, r * s), color);
}
pic('draw-egg', [180, 236], null, a => egg(a, 90, 116, 1, '#6CC2A0'));
pic('altar-table', [620, 150], null, a => {
  for (const x of [80, 490]) a.solid(rect(x, 60, 50, 78, 8), darkWood);
  a.solid(S('10,14! 60,28! 560,28! 610,14! 590,70! 30,70!'), lacquer, { light: [4, 6] });
  a.solid(S('230,28! 390,28! 390,110! 310,138! 230,110!'), c.gold, { ink: 7, light: [3, 4] });
}, { pixels: 1 });
pic('altar-lots', [420, 520], null, a => {
  [-26, -13, 0, 12, 25].forEach((tilt, i) => {
    const top = 44 + (i % 2) * 36 - (i == 2 ? 30 : 0);
    a.solid(turned(rect(194, top, 32, 300, 8), tilt, 210, 400), c.paperLit, { ink: 7, shade: [6, 0] });
    a.solid(turned(rect(194, top, 32, 56, 8), tilt, 210, 400), ['#6CC264', '#4FA2F2', c.gold, '#B98CF6', '#FC6C82'][i], { ink: 7, shade: [6, 0] });
  });
  a.solid(S('84,210! 336,210! 318,506! 102,506!'), lacquer, { shade: [26, 8], light: [8, 6] });
  for (const [x, y] of [[72, 194], [90, 474]]) a.solid(rect(x, y, 420 - 2 * x, 36, 12), c.gold, { ink: 8, shade: [6, 8], light: [3, 4] });
  a.solid(circle(210, 352, 76), c.paperLit, { ink: 8, shade: [8, 8] });
  for (let i = 0; i < 4; i++) a.solid(turned(S('210,352! 210,294! 248,322!'), i * 90, 210, 352), i % 2 ? '#3F6FB8' : c.vermilion, { ink: 6, shade: 0 });
}, { pixels: 1 });
pic('altar-nest', [520, 460], null, a => {
  egg(a, 128, 276, 0.95, '#4FA2F2');
  egg(a, 394, 280, 0.9, '#FC6C82');
  egg(a, 260, 196, 1.75, c.gold);
  a.solid(S('20,304! 260,336 500,304! 440,420 360,446! 160,446! 80,420'), '#B07A3E', { shade: [18, 16], light: [5, 6] });
  for (let i = 0; i < 12; i++) a.line(moved(open('0,0! 40,14 84,8!'), 66 + (i % 4) * 100 + (i > 7 ? (1.5 - (i % 4)) * 30 : 0), 344 + Math.floor(i / 4) * 32), i % 3 ? '#7A4A22' : '#E6BE7A', 6);
}, { pixels: 1 });
pic('altar-screen', [560, 480], null, a => {
  for (const [from, to, rise] of [[14, 150, 30], [546, 410, 30], [150, 410, 0]]) {
    const leaf = inset => { const d = Math.sign(to - from) * inset; return outline([[from + d, 30 + rise + inset], [to - d, 30 + inset], [to - d, 450 - inset], [from + d, 450 + rise / 2 - inset]]); };
    a.solid(leaf(0), darkWood, { light: [3, 4] });
    a.fill(leaf(16), down(40, 450, '#FFF3D0', rise ? '#D9A866' : '#F4CE8E'));
  }
  for (const [x, y] of [[60, 150], [100, 200], [70, 260], [500, 170], [460, 230], [494, 300]]) a.fill(circle(x, y, 16), '#F29CB4');
  a.line(open('176,118! 384,118!'), c.ink, 9);
  a.solid(S('180,122! 380,122! 380,246! 330,246! 330,200! 346,410! 214,410! 230,200! 230,246! 180,246!'), '#7A4FB8', { ink: 8, light: [4, 5] });
  a.line(open('250,124! 280,196! 310,124!'), c.paperLit, 12);
  a.solid(rect(228, 226, 104, 36, 4), c.gold, { ink: 6, shade: [4, 6] });
}, { pixels: 1 });

module.exports = { evening, moods };
