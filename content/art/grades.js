// What tells a grade, a step or a level, a picture for each: content/kit/GlobalData.xml names the families.
// And the small signs that cells and steppers wear.
const { pic, S, open, polygon, circle, spiked, rect, plate, traced, turned, mirrored, mix, COLOR: c, GRADE } = require('art')(module);
const lin = (y0, y1, top, bottom) => ({ lin: [0, y0, 0, y1], stops: [[0, top], [1, bottom]] });
const lit = color => mix(color, '#FFFFFF', 0.5);
const deep = (color, share = 0.45) => mix(color, '#1A1440', share);
const glow = (color, x, y, r) => ({ rad: [x, y, r], stops: [[0, deep(color, 0.3)], [1, deep(color, 0.8)]] });
const inked = (a, shape, paint, width = 8) => {
  a.line(shape, c.ink, width);
  a.fill(shape, paint);
};
const diamond = (x, y, w, h) => polygon(`${x - w},${y} ${x},${y - h} ${x + w},${y} ${x},${y + h}`);
const puzzle = traced('M10 16H19A8 8 0 1 1 31 16H40V25A8 8 0 1 1 40 37V46H10V37A6.5 6.5 0 1 0 10 25Z');

// The form tells the grade too: studs from 3, gold from 5
function frame(a, w, h, radius, color, grade) {
  a.fill(rect(2, 2, w - 4, h - 4, radius), c.ink);
  a.fill(rect(7, 7, w - 14, h - 14, radius - 5), lin(7, h - 7, lit(color), color));
  a.fill(rect(16, 16, w - 32, h - 32, radius - 13), c.ink, { op: 0.8 });
  a.fill(rect(19, 19, w - 38, h - 38, radius - 15), glow(color, w / 2, h * 0.45, Math.max(w, h) * 0.58));
  if (grade >= 5) a.line(rect(19, 19, w - 38, h - 38, radius - 15), '#FFD985', 3);
  if (grade >= 3) for (const x of [13, w - 13]) inked(a, diamond(x, h / 2, 6, 11), grade >= 7 ? '#FFFFFF' : grade >= 5 ? '#FFE49A' : lit(color));
}

GRADE.slice(1).forEach((color, i) => {
  const n = i + 1;
  // plates for light words
  pic(`grade-label-${n}`, [120, 52], [26, 24, 26, 24], a => {
    a.fill(plate(1, 1, 118, 50, 12), c.ink);
    a.fill(plate(4, 4, 112, 44, 11), color);
    a.fill(plate(7, 7, 106, 38, 10), deep(color, 0.66));
  });
  pic(`grade-bar-${n}`, [200, 60], [48, 28, 48, 28], a => {
    const ribbon = polygon('6,6 194,6 178,30 194,54 6,54 22,30');
    inked(a, ribbon, lin(6, 54, deep(color, 0.5), deep(color, 0.72)));
    for (const y of [10, 50]) a.line(open(`18,${y}! 182,${y}!`), color, 4);
  });
  // one more corner with each grade
  pic(`grade-gem-${n}`, [56, 56], null, a => {
    const form = r => (n === 1 ? circle(28, 28, r * 0.8) : n < 7 ? spiked(28, n === 2 ? 33 : 28, n + 1, r) : spiked(28, 28, n - 1, r, r * 0.62));
    inked(a, form(23), lin(5, 51, lit(color), deep(color, 0.2)));
    a.fill(form(11), '#FFFFFF', { op: 0.6 });
  });
  pic(`grade-piece-${n}`, [60, 52], null, a => inked(a, puzzle, lin(2, 46, lit(color), color), 6));
  pic(`grade-weapon-${n}`, [128, 128], null, a => {
    for (let k = 0; k < 4; k++) {
      inked(a, turned(polygon('64,64 64,6 96,36'), 90 * k + 15, 64, 64), lit(color), 9);
      a.fill(turned(polygon('64,64 80,21 96,36'), 90 * k + 15, 64, 64), deep(color, 0.12));
    }
    inked(a, circle(64, 64, 8), c.gold);
  });
  pic(`grade-seal-${n}`, [112, 112], null, a => {
    inked(a, spiked(56, 56, 8 + 2 * n, 51, 44), lin(5, 107, lit(color), color));
    inked(a, circle(56, 56, 34), glow(color, 56, 50, 44), 6);
  });
  pic(`grade-banner-${n}`, [240, 120], [60, 40, 60, 40], a => {
    a.fill(plate(2, 2, 236, 116, 20), c.ink);
    a.fill(plate(6, 6, 228, 108, 19), color);
    a.fill(plate(11, 11, 218, 98, 18), deep(color, 0.68));
  });
  // pets are rounder than things
  pic(`pet-frame-${n}`, [168, 168], null, a => frame(a, 168, 168, 52, color, n));
  pic(`pet-card-${n}`, [240, 168], [64, 56, 64, 56], a => frame(a, 240, 168, 44, color, n));
});

for (let step = 1; step <= 5; step++) {
  // a flower that gets its petals
  pic(`awaken-${step}`, [64, 64], null, a => {
    const petal = k => turned(S('32,32! 22,17 32,4! 42,17'), 72 * k, 32, 32);
    for (let k = 0; k < 5; k++) a.line(petal(k), c.ink, 7);
    for (let k = 0; k < 5; k++) a.fill(petal(k), k < step ? '#FF9EC8' : '#4A4478');
    inked(a, circle(32, 32, 5), c.gold, 4);
  });
  // a bead with a dot for each level
  pic(`tama-level-${step}`, [56, 56], null, a => {
    const color = GRADE[step + 1];
    inked(a, circle(28, 28, 23), lin(5, 51, lit(color), color));
    for (let k = 0; k < step; k++) a.fill(turned(circle(28, step > 1 ? 17 : 28, 5), (360 * k) / step, 28, 28), c.ink);
  });
}

pic('item-awakened', [168, 168], [56, 56, 56, 56], a => {
  frame(a, 168, 168, 28, '#FF8AC8', 8);
  for (const sx of [1, -1]) for (const sy of [1, -1]) inked(a, mirrored(S('7,7! 24,9 30,30! 9,24'), sx, sy, 84, 84), '#FFF0F6', 5);
});
pic('item-piece', [168, 168], [56, 56, 56, 56], a => {
  frame(a, 168, 168, 28, '#A89A86', 1);
  for (const y of [52, 84, 116]) for (const x of [11.5, 156.5]) a.line(open(`${x},${y - 8}! ${x},${y + 8}!`), c.ink, 3);
});
pic('item-shade', [168, 168], [56, 56, 56, 56], a => a.fill(rect(2, 2, 164, 164, 28), c.night0, { op: 0.62 }));
pic('pet-shade', [168, 168], null, a => a.fill(rect(2, 2, 164, 164, 52), c.night0, { op: 0.62 }));
pic('pet-select', [200, 200], null, a => {
  a.line(rect(12, 12, 176, 176, 60), c.ink, 16);
  a.line(rect(12, 12, 176, 176, 60), '#FFE49A', 8);
});
pic('socket', [48, 48], null, a => {
  inked(a, circle(24, 24, 20), c.paperLine, 6);
  a.fill(circle(24, 24, 15), c.night0);
});

const star = spiked(24, 25.5, 5, 20, 10.5);
pic('star-on', [48, 48], null, a => inked(a, star, lin(5, 42, '#FFF0B0', '#F0A028'), 7));
pic('star-off', [48, 48], null, a => inked(a, star, '#6A6488', 7));
pic('sign-minus', [48, 48], null, a => a.line(open('8,24! 40,24!'), c.ink, 10));
pic('sign-plus', [48, 48], null, a => ['8,24! 40,24!', '24,8! 24,40!'].forEach(stroke => a.line(open(stroke), c.ink, 10)));
