// The mirror of the mirror world, whole, cracked and broken, and the altar of the fallen.
const { pic, polygon, ellipse, rect, circle, INK } = require('art')(module);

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
  a.solid(rect(20, 344, 320, 46, 10), '#6E6690', { ink: 6, shade: [0, 8], light: [0, 4] });
  a.solid(polygon('110,270 250,270 286,346 74,346'), '#8880AC', { ink: 6, shade: [8, 6], light: [4, 4] });
  a.solid(circle(180, 160, 148), '#8880AC', { ink: 7, shade: [8, 8], light: [5, 5] });
  a.solid(circle(180, 160, 124), '#1B1438', { ink: 5 });
});
