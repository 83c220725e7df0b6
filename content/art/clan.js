// A clan's banner, the paths of its conquest, and the winter tree.
const { pic, S, open, polygon, circle, ellipse, rect, INK } = require('art')(module);
let seed = 27;
const rnd = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
const glow = (a, x, y, r, color, op) => a.fill(circle(x, y, r), { rad: [x, y, r], stops: [[0, color, op], [1, color, 0]] });

pic('clan-banner', [240, 320], null, a => {
  a.solid(polygon('28,26 212,26 212,262 120,310 28,262'), '#343C86', { ink: 7, shade: [8, 6], light: [5, 0] });
  a.line(polygon('46,52 194,52 194,251 120,290 46,251'), '#F2B944', 4);
  a.solid(rect(14, 14, 212, 22, 10), '#8E3F38', { ink: 6, light: [0, 4] });
  for (const x of [17, 223]) a.solid(circle(x, 25, 13), '#F2B944', { ink: 5, shade: [2, 3] });
}, { pixels: 1.5 });

// Between the cells of Popup_Mihuking, whose middle is this picture's.
pic('clan-chain', [600, 480], null, a => {
  for (const way of ['50,430 70,320 130,230 200,120 300,50', '550,430 530,320 470,230 400,120 300,50']) {
    a.line(open(way), INK, 26);
    a.line(open(way), '#E0B060', 13);
  }
}, { pixels: 1 });

pic('clan-winter', [1000, 1560], null, a => {
  a.fill(rect(0, 0, 1000, 1560), '#1A2258');
  glow(a, 500, 900, 800, '#5C7CD0', 0.7);
  a.fill(S('-40,1600! -40,1130! 200,1060 480,1150 780,1050 1040,1120! 1040,1600!'), '#6F86C4');
  a.fill(S('-40,1600! -40,1300! 300,1240 700,1260 1040,1320! 1040,1600!'), '#D5E2F8');
  for (let i = 0; i < 110; i++) glow(a, rnd() * 1000, rnd() * 1280, 6 + rnd() * 9, '#FFFFFF', 0.9);
}, { pixels: 0.5 });
pic('clan-tree-shade', [660, 92], null, a => a.fill(ellipse(330, 46, 330, 46), '#A9BCE6'), { pixels: 0.5 });

// Its boughs from below: where each begins and ends, and half its width
const boughs = [[640, 1010, 360], [430, 770, 290], [230, 540, 215], [40, 320, 135]];
pic('clan-tree', [760, 1160], null, a => {
  a.solid(rect(330, 960, 100, 180, 16), '#7A4A32', { ink: 7, shade: [14, 0] });
  for (const [top, low, w] of boughs) {
    const hem = [1, 0.66, 0.33, 0, -0.33, -0.66, -1].map((t, i) => `${380 + t * w},${low + (i % 2 ? -12 : 26) - Math.abs(t) * 44}${i % 2 ? '' : '!'}`);
    const side = s => `${380 + s * w * 0.5},${top + (low - top) * 0.55}`;
    a.solid(S(`380,${top}! ${side(1)} ${hem.join(' ')} ${side(-1)}`), '#2F8462', { ink: 7, shade: [22, 16], light: [10, 8] });
  }
  a.solid(S('380,40! 425,150! 398,140 380,168 360,142 335,150!'), '#F2F6FF', { ink: 6, shade: [6, 5] });
}, { pixels: 1 });

pic('clan-tree-lights', [760, 1160], null, a => {
  for (const [, low, w] of boughs) {
    const bulbs = [-1, -0.6, -0.2, 0.2, 0.6, 1].map(t => [380 + t * w * 0.66, low - 66 + t * 20 - t * t * 40]);
    a.line(open(bulbs.join(' ')), '#F2B944', 4);
    bulbs.forEach(([x, y], i) => {
      const color = ['#FFD766', '#FF8A7A', '#9AD8FF'][i % 3];
      glow(a, x, y, 42, color, 0.8);
      a.fill(circle(x, y, 11), color);
    });
  }
}, { pixels: 0.75 });
