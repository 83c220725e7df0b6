// The shop's cards, banners and heaps of goods, and what lies face down in a draw.
const { pic, S, open, polygon, circle, rect, plate, turned, moved, both, cut, mix, COLOR: c } = require('art')(module);
const { lamp: hangLamp } = require('./map.js');

const down = (from, to, ...colors) => ({ lin: [0, from, 0, to], stops: colors.map((color, i) => [i / (colors.length - 1), color]) });
const glow = (a, x, y, r, color, within) =>
  a.fill(within ? both(circle(x, y, r), within) : circle(x, y, r), { rad: [x, y, r], stops: [[0, color, 0.7], [1, color, 0]] });
const outline = corners => polygon(corners.join(' '));
const lacquer = '#B8302A', darkWood = '#6E2230';

const card = (name, foot, paper, line) => pic(name, [140, 140], [44, 44, 44, 48], a => {
  a.fill(rect(2, 2, 136, 136, 30), c.ink);
  a.fill(rect(6, 6, 128, 128, 26), foot);
  a.fill(rect(6, 6, 128, 118, 26), paper);
  a.line(rect(13, 13, 114, 104, 20), line, 2.5);
});
card('shop-card', '#B9935C', '#FFF8E6', '#E6CF9F');
card('shop-card-dusk', '#8C7BB0', '#F4EEFB', '#CFC2E6');
pic('shop-shade', [140, 140], [44, 44, 44, 44], a => a.fill(rect(2, 2, 136, 136, 30), c.night0, { op: 0.55 }));
pic('shop-burst', [120, 120], null, a => {
  const points = [...Array(28)].map((_, i) => [Math.cos, Math.sin].map(f => 60 + f((i * Math.PI) / 14) * (i % 2 ? 45 : 54)).join() + '!');
  a.solid(S(points.join(' ')), c.vermilion, { ink: 7, shade: [4, 5] });
});
pic('pass-knot', [96, 96], null, a => {
  a.solid(circle(48, 47, 41), c.gold, { ink: 8, shade: [4, 6], light: [2, 3] });
  a.fill(circle(48, 47, 31), '#2C3370');
});

// --- An evening: sky, moon, hills and a string of lanterns. High ones have the moon behind what stands in
//     their middle, wide ones beside the words. The widest has a frame; the others are cut to their node
//     and get one there (src/ui/layout/TallPicture.cpp).
function evening(a, [w, h], [high, low, lamp], isFramed = true) {
  const frame = isFramed ? rect(8, 8, w - 16, h - 16, 26) : rect(0, 0, w, h);
  if (isFramed) a.fill(rect(2, 2, w - 4, h - 4, 32), c.ink);
  a.fill(frame, down(0, h, high, mix(high, low, 0.45), low));
  for (let i = 0; i < (w * h) / 9000; i++) a.fill(circle(30 + ((i * 379) % (w - 60)), 24 + ((i * i * 53) % (h * 0.6)), 1.5 + (i % 3)), c.paperLit, { op: 0.45 });
  const moonAt = h > w * 0.8 ? [w / 2, h * 0.41] : [w * 0.72, h * 0.46], halo = Math.min(w, h) * 0.3;
  a.fill(both(circle(...moonAt, halo), frame), { rad: [...moonAt, halo], stops: [[0, lamp, 0.8], [0.62, lamp, 0.7], [0.64, lamp, 0.25], [1, lamp, 0]] });
  [0.66, 0.78, 0.9].forEach((level, n) => {
    const ridge = [...Array(9)].map((_, i) => `${(i * w) / 8},${h * level - Math.sin(i * 1.9 + n * 2.3) * h * 0.08 - (i % 2) * 22}`);
    const hills = S(`-40,${h + 40}! -40,${h * level}! ${ridge.join(' ')} ${w + 40},${h * level}! ${w + 40},${h + 40}!`), color = mix(low, c.night0, 0.35 + n * 0.2);
    a.line(both(hills, frame), c.ink, 6);
    a.fill(both(hills, frame), color);
    a.fill(both(cut(hills, moved(hills, 6, 9)), frame), mix(color, lamp, 0.45));
    a.fill(both(cut(hills, moved(hills, -14, 3)), frame), mix(color, c.night0, 0.35));
  });
  const sag = h * 0.12, first = h < 500 ? 0.56 : 0.01, x = t => w * (first + (0.99 - first) * t), y = t => 14 + sag * 4 * t * (1 - t), size = h < 500 ? 0.6 : 1.2;
  a.line(open([0, 0.25, 0.5, 0.75, 1].map(t => `${x(t)},${y(t)}`).join(' ')), c.ink, 3, { op: 0.7 });
  for (const t of [0.14, 0.32, 0.5, 0.68, 0.86]) {
    glow(a, x(t), y(t) + 24 * size, 70 * size, lamp, frame);
    hangLamp(a, x(t), y(t) + 4 * size, size * 0.85, lamp);
  }
  if (isFramed) a.line(rect(14, 14, w - 28, h - 28, 21), c.gold, 3, { op: 0.7 });
}
const moods = {
  dusk: ['#2A1F5C', '#D9604A', '#FFC46A'],
  jade: ['#10304A', '#3FA777', '#E8FFC0'],
  plum: ['#2A1650', '#B05CC0', '#FFC2E0'],
  river: ['#141E5A', '#3F8BE0', '#CFF0FF'],
  gold: ['#4A1626', '#D98A2B', '#FFE9A8'],
};
for (const [name, mood] of Object.entries(moods)) {
  for (const [mark, size] of Object.entries({ '': [936, 340], '-flat': [836, 370], '-low': [836, 540], '-tall': [836, 836], '-tallest': [836, 1190] })) {
    pic('banner-' + name + mark, size, null, a => evening(a, size, mood, !mark), { pixels: 0.7 });
  }
}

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

module.exports = { evening, moods };
