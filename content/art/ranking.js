// Medals, the podium, and the emblems of the duel ladder's tiers.
const { pic, polygon, circle, rect, mix, INK } = require('art')(module);

[['#FFD04D', '#D13822'], ['#DCE3F0', '#3F6FD1'], ['#E3A070', '#3F9A6A']].forEach(([metal, ribbon], i) =>
  pic(`place-${i + 1}`, [96, 110], null, a => {
    a.solid(polygon('14,5 42,5 56,40 34,46'), ribbon, { ink: 5 });
    a.solid(polygon('82,5 54,5 40,40 62,46'), mix(ribbon, '#FFFFFF', 0.2), { ink: 5 });
    a.solid(circle(48, 65, 39), metal, { ink: 6, shade: [3, 4], light: [3, 3] });
    a.line(circle(48, 65, 30), mix(metal, INK, 0.3), 2);
  }));

pic('podium-block', [120, 90], [30, 36, 30, 20], a => {
  a.solid(rect(12, 14, 96, 72, 4), '#A8352C', { ink: 6, shade: [5, 0] });
  a.solid(rect(4, 4, 112, 20, 6), '#F2B944', { ink: 6, light: [0, 3] });
});
