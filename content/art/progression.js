// The orbs and the sky of world stats, the medal of the achievement level, the marks over the giver of missions.
const { pic, piece, S, open, circle, ellipse, turned, mirrored, COLOR: c } = require('art')(module);

pic('stat-orb', [160, 160], null, a => {
  a.fill(circle(80, 80, 78), c.ink);
  a.fill(circle(80, 80, 72), '#4A5498');
  a.fill(circle(80, 80, 62), c.ink);
  a.fill(circle(80, 80, 59), { rad: [80, 68, 70], stops: [[0, '#5561B4'], [1, '#1B1F48']] });
});

pic('stat-sky', [720, 720], null, a => {
  a.fill(circle(360, 360, 358), { rad: [360, 360, 358], stops: [[0, '#8A6BE0', 0.6], [0.6, '#4A5498', 0.35], [1, '#4A5498', 0]] });
  a.line(circle(360, 360, 260), c.gold, 6, { op: 0.8 });
  for (const r of [150, 244, 276]) a.line(circle(360, 360, r), c.gold, 2, { op: 0.35 });
  for (let i = 0; i < 36; i++) a.line(turned(open(`360,210! 360,${i % 3 ? 200 : 186}!`), i * 10, 360, 360), c.gold, 3, { op: 0.5 });
  for (let i = 0; i < 70; i++) {
    const r = 120 + ((i * 97) % 230), turn = i * 2.4;
    a.fill(circle(360 + r * Math.sin(turn), 360 + r * Math.cos(turn), 1.5 + (i % 3)), c.paperLit, { op: 0.3 + (i % 4) * 0.15 });
  }
}, { pixels: 1 });

pic('level-medal', [320, 300], null, a => {
  const sides = [shape => shape, shape => mirrored(shape, -1, 1, 160, 0)];
  for (const side of sides) {
    a.solid(side(S('150,200! 112,190! 76,282! 108,272! 126,294!')), c.vermilion, { ink: 7, shade: [5, 5] });
    for (let i = 6; i >= 0; i--) {
      const leaf = turned(ellipse(160, 252, 30, 13), 32, 160, 252);
      a.solid(side(turned(leaf, 38 + i * 18, 160, 136)), c.success, { ink: 6, shade: [3, 4], light: [2, 2] });
    }
  }
  a.solid(circle(160, 136, 98), c.gold, { ink: 9, shade: [8, 9], light: [4, 5] });
  a.solid(circle(160, 136, 76), '#2C3370', { ink: 6, shade: 0 });
});

const bubble = (a, color) =>
  a.solid(S('0,0! -14,-14 -34,-30 -34,-58 0,-76 34,-58 34,-30 14,-14'), color, { ink: 9, shade: [5, 5], light: [3, 4] });
piece('mark-quest-running', a => {
  bubble(a, c.paper);
  for (const x of [-17, 0, 17]) a.fill(circle(x, -44, 5.5), c.ink);
});
piece('mark-quest-done', a => {
  bubble(a, c.success);
  a.line(open('-17,-45! -5,-32! 18,-58!'), c.paperLit, 10);
});
