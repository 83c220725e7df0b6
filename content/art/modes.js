// The mirror of the mirror world, whole, cracked and broken, and the altar of the fallen.
const { pic, S, open, polygon, ellipse, circle, turned, INK } = require('art')(module);

const mirror = (name, glass) =>
  pic(name, [300, 420], null, a => {
    a.solid(polygon('90,350 210,350 250,408 50,408'), '#6B4A32', { ink: 6, shade: [0, 6] });
    a.solid(ellipse(150, 190, 128, 176), '#F2B944', { ink: 7, shade: [5, 6], light: [4, 5] });
    glass(a);
  });
const pane = a => {
  a.solid(ellipse(150, 190, 104, 152), '#A8DCF5', { ink: 5, shade: [10, 12] });
  a.fill(polygon('90,190 180,70 204,84 100,226'), '#FFFFFF', 0.55);
};
mirror('mirror-whole', pane);
mirror('mirror-cracked', a => {
  pane(a);
  for (const crack of ['150,190 128,120 160,46 132,120', '150,190 206,170 248,204 206,174', '150,190 164,262 124,332 160,262', '150,190 96,214 52,180 96,210'])
    a.line(polygon(crack), INK, 5);
});
mirror('mirror-broken', a => {
  a.solid(ellipse(150, 190, 104, 152), '#241A44', { ink: 5 });
  for (const shard of ['110,50 186,48 140,124', '250,150 246,246 190,204', '104,324 190,330 160,256', '50,160 56,250 108,196'])
    a.solid(polygon(shard), '#A8DCF5', { ink: 4 });
});

pic('altar', [360, 400], null, a => {
  const stone = '#8C82B4', carved = '#574C82';
  for (const [x, y, w] of [[16, 356, 328], [42, 326, 276]]) a.solid(polygon(`${x + 6},${y} ${x + w - 4},${y - 3} ${x + w},${y + 34} ${x},${y + 36}`), stone, { ink: 7, shade: [8, 9], light: [3, 5] });
  a.solid(S('112,262! 248,262! 258,296 284,328! 76,328! 102,296'), '#6E3E86', { ink: 7, shade: [12, 5], light: [5, 4] });
  for (const x of [126, 180, 234]) a.line(open(`${x},276 ${x + (x - 180) * 0.12},300 ${x + (x - 180) * 0.3},322`), '#F2B944', 5);
  // horns of the ring, and the ring with what is carved into it
  for (const side of [-1, 1]) a.solid(S(`${180 + side * 84},48! ${180 + side * 128},38 ${180 + side * 152},10! ${180 + side * 166},50 ${180 + side * 136},92!`), stone, { ink: 7, shade: [6, 7], light: [3, 4] });
  a.solid(S('180,10 262,30 318,84 330,160 306,238 250,292 180,310 108,290 54,236 31,160 50,82 102,28'), stone, { ink: 8, shade: [11, 12], light: [6, 7] });
  for (let i = 0; i < 16; i++) a.fill(turned(S('173,36! 170,24 180,15! 190,24 187,36!'), i * 22.5 + 11, 180, 160), i % 4 ? carved : '#E0A0FF');
  for (const crack of ['52,96! 78,112! 72,130!', '300,226! 280,214! 284,196!', '214,22! 206,38! 214,46!']) a.line(open(crack), INK, 5);
  a.solid(circle(180, 160, 122), '#1B1438', { ink: 6, shade: 0 });
  a.line(circle(180, 160, 116), carved, 5);
  for (const [x, y, h] of [[30, 356, 44], [60, 358, 28], [306, 356, 34], [334, 358, 52]]) {
    a.solid(S(`${x - 11},${y}! ${x - 11},${y - h} ${x},${y - h - 6} ${x + 11},${y - h + 4} ${x + 13},${y}!`), '#F6E6EC', { ink: 6, shade: [5, 2] });
    a.solid(S(`${x - 7},${y - h - 8} ${x - 2},${y - h - 36}! ${x + 8},${y - h - 16} ${x + 1},${y - h - 4}`), '#F0A0FF', { ink: 5, shade: 0 });
  }
});
