// Medals, the podium, and the emblems of the duel ladder's tiers.
const { pic, S, polygon, circle, ellipse, rect, cut, mix, INK } = require('art')(module);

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

// A shield of lacquer with a light on it; the higher the tier, the more rays stand behind it.
const flame = (y, s) => S(`150,${y - 62 * s}! ${150 + 30 * s},${y - 12 * s} ${150 + 22 * s},${y + 24 * s} 150,${y + 34 * s} ${150 - 24 * s},${y + 22 * s} ${150 - 28 * s},${y - 10 * s}`);
const burst = (y, outer, inner, points) =>
  polygon(Array.from({ length: points * 2 }, (_, i) => {
    const r = i % 2 ? inner : outer, angle = (i * Math.PI) / points;
    return `${150 + Math.sin(angle) * r},${y - Math.cos(angle) * r}`;
  }).join(' '));
const fire = (a, y, s) => (a.solid(flame(y, s), '#FF9A3A', { ink: 5 }), a.fill(flame(y + 12 * s, s * 0.5), '#FFF2BE'));
const tiers = [
  { metal: '#C98A5A', lacquer: '#5A4468', rays: 0, sign: a => (a.solid(rect(130, 146, 40, 66, 6), '#FBF3DC', { ink: 5, shade: [5, 0] }), fire(a, 116, 0.7)) },
  { metal: '#DCE3F0', lacquer: '#2F6A58', rays: 4, sign: a => {
    a.solid(ellipse(150, 148, 46, 50), '#E8553A', { ink: 5, shade: [5, 4] });
    a.fill(ellipse(150, 148, 20, 40), '#FFC765');
    [88, 192].forEach(y => a.solid(rect(126, y, 48, 16, 4), '#F2B944', { ink: 5 }));
  } },
  { metal: '#FFD04D', lacquer: '#9A2E2A', rays: 8, sign: a => (fire(a, 140, 1.05), a.solid(polygon('106,168 194,168 172,206 128,206'), '#4A3A58', { ink: 5, light: [0, 4] })) },
  { metal: '#BFE6FF', lacquer: '#2C3A8A', rays: 12, sign: a => a.solid(cut(circle(148, 146, 54), circle(174, 130, 46)), '#FFF2BE', { ink: 5, shade: [3, 4] }) },
  { metal: '#FFE58A', lacquer: '#B8306A', rays: 16, sign: a => (a.solid(burst(146, 66, 44, 12), '#FF9A3A', { ink: 5 }), a.solid(circle(150, 146, 36), '#FFF2BE', { ink: 4 })) },
];
const shield = g => S(`150,${48 + g}! ${240 - g},${76 + g * 0.7}! ${234 - g},${180 - g * 0.2} 150,${268 - g * 1.3}! ${66 + g},${180 - g * 0.2} ${60 + g},${76 + g * 0.7}!`);
tiers.forEach(({ metal, lacquer, rays, sign }, i) =>
  pic(`tier-${i + 1}`, [300, 300], null, a => {
    if (rays) a.solid(burst(152, 142, rays > 4 ? 100 : 84, rays), mix(metal, lacquer, 0.25), { ink: 6, shade: [3, 4] });
    a.solid(shield(0), metal, { ink: 7, shade: [5, 6], light: [4, 4] });
    a.solid(shield(15), lacquer, { ink: 4, shade: [-5, -6] });
    sign(a);
  }));
