// The realm tree, its seals, and where orbs and seals are merged.
const { pic, S, open, circle, ellipse, rect, turned, mix, COLOR: c } = require('art')(module);

const repeat = (count, make) => Array.from({ length: count }, (_, i) => make(i));
const scatter = i => (((Math.sin(i * 127.1) * 43758.5) % 1) + 1) % 1;
const bark = '#6B4A6E';

pic('realm-sky', [992, 1290], null, a => {
  a.fill(rect(0, 0, 992, 1290, 22), { lin: [0, 0, 0, 1290], stops: [[0, '#0F1130'], [0.6, '#2A2266'], [1, '#5A3A86']] });
  repeat(90, i => a.fill(circle(20 + scatter(i + 1) * 952, 20 + scatter(i + 200) * 1050, 2 + scatter(i + 400) * 3), c.paperLit, { op: 0.25 + scatter(i + 600) * 0.6 }));
}, { pixels: 0.5 });

// Its middle lies 90 below that of the page; the core node covers the fork at 600,760.
pic('realm-tree', [1200, 1300], null, a => {
  const crown = (spots, color) => a.solid(spots.map(([x, y, r]) => circle(x, y, r)).reduce((all, one) => all.unite(one, { insert: false })), color, { ink: 8, shade: [16, 20], light: [7, 9] });
  crown([[600, 330, 250], [360, 440, 190], [840, 440, 190], [600, 560, 190]], '#2E2F78');
  crown([[440, 240, 112], [600, 180, 124], [760, 240, 112], [600, 300, 120]], '#40449C');
  for (const side of [-1, 1]) crown([[600 + side * 320, 396, 112], [600 + side * 392, 500, 98], [600 + side * 400, 676, 90], [600 + side * 330, 580, 104]], '#40449C');
  repeat(46, i => a.fill(turned(ellipse(170 + scatter(i + 7) * 860, 330 + scatter(i + 70) * 300, 13, 7), i * 47, 170 + scatter(i + 7) * 860, 330 + scatter(i + 70) * 300), '#8C86E0', { op: 0.5 }));
  a.solid(S('0,1290! 0,1130! 300,1070 600,1050 900,1070 1200,1130! 1200,1290!'), '#262A62', { ink: 8, shade: 0, light: [0, 10] });
  a.solid(S('536,800! 664,800! 664,940 706,1040 830,1100! 700,1092 648,1124! 596,1088 520,1120! 492,1090 372,1098! 494,1036 540,930'), bark, { ink: 9, shade: [22, 4], light: [8, 2] });
  for (const line of ['580,920 572,990 540,1060', '626,930 634,1000 664,1060']) a.line(open(line), mix(bark, c.ink, 0.45), 6);
}, { pixels: 1 });

// From a node on the left to the one that bears it
const limb = S('0,26! 110,14 220,22 320,6! 320,58! 220,56 110,40 0,40!');
pic('realm-branch', [320, 64], null, a => a.solid(limb, bark, { ink: 6, shade: [0, 7], light: [0, 3] }));
pic('realm-sap', [320, 64], null, a => {
  a.fill(limb, c.gold);
  a.line(open('0,33 110,27 220,39 320,32'), '#FFF6DC', 7);
});
pic('realm-node', [128, 128], null, a => {
  a.solid(circle(64, 63, 56), '#8C7AB8', { ink: 7, shade: [5, 6], light: [3, 4] });
  a.fill(circle(64, 63, 44), '#14163A');
});
pic('realm-crest', [420, 96], null, a => {
  for (const side of [-1, 1]) {
    a.solid(S(`210,40! ${210 + side * 110},52 ${210 + side * 200},30! ${210 + side * 120},68 210,64!`), bark, { ink: 6, shade: [0, 4] });
    for (const [x, y] of [[84, 34], [134, 34], [180, 20], [160, 72]]) a.solid(turned(ellipse(210 + side * x, y, 19, 10), -side * 30, 210 + side * x, y), '#B98CF6', { ink: 5, shade: [2, 3] });
  }
  a.solid(circle(210, 47, 40), c.gold, { ink: 7, shade: [4, 5], light: [3, 3] });
  a.solid(S('210,19! 218,39! 238,47! 218,55! 210,75! 202,55! 182,47! 202,39!'), '#7438BE', { ink: 0, shade: 0 });
});

const signs = {
  blade: ['#D13822', [S('88,36! 84,56! 58,80! 48,70! 70,42!'), turned(rect(34, 74, 32, 8, 3), 45, 50, 78), turned(rect(41, 78, 8, 16, 3), 45, 45, 86)]],
  shell: ['#2F6FC4', [S('64,36! 88,44! 85,72 64,92! 43,72 40,44!')]],
  spring: ['#2E8F62', [S('64,33! 83,64 80,84 64,91 48,84 45,64')]],
  sun: ['#8A48D0', [circle(64, 63, 15), ...repeat(8, i => turned(S('64,32! 70,44! 58,44!'), i * 45, 64, 63))]],
};
for (const [name, [color, shapes]] of Object.entries(signs)) {
  ['#C9A98A', '#E09A48', '#7FE0C0'].forEach((rim, i) =>
    pic(`seal-${name}-${i + 1}`, [128, 128], null, a => {
      const edge = repeat([0, 8, 12][i], k => turned(circle(64, 18, 12), k * [0, 45, 30][i], 64, 63)).reduce((all, one) => all.unite(one, { insert: false }), circle(64, 63, 52));
      a.solid(edge, rim, { ink: 7, shade: [5, 6], light: [3, 4] });
      a.solid(circle(64, 63, 39), color, { ink: 4, shade: [4, 5] });
      for (const shape of shapes) a.fill(shape, c.paperLit);
    }),
  );
}

for (const [name, color] of Object.entries({ red: '#E9552F', green: '#3FB07C', blue: '#3B8FE8', violet: '#9A5CE8', amber: '#E0A818', cream: '#D8C8A8' })) {
  pic(`orb-${name}`, [160, 160], null, a => {
    const ball = circle(80, 79, 66);
    a.under(ball, 9);
    a.fill(ball, { rad: [88, 96, 84], stops: [[0, mix(color, '#FFF6DC', 0.7)], [0.5, color], [1, mix(color, c.ink, 0.5)]] });
    a.line(open('42,98 70,122 110,108 114,76 90,64 74,82 88,94'), '#FFF6DC', 7, { op: 0.6 });
    a.fill(turned(ellipse(54, 44, 20, 11), -38, 54, 44), '#FFFFFF', { op: 0.85 });
  });
}

pic('merge-circle', [520, 520], null, a => {
  for (const [r, width] of [[250, 7], [230, 3], [120, 4]]) a.line(circle(260, 260, r), '#FFFFFF', width);
  for (const degrees of [0, 60]) a.line(turned(S('260,30! 459,375! 61,375!'), degrees, 260, 260), '#FFFFFF', 3);
}, { pixels: 1 });

pic('tripod', [440, 420], null, a => {
  const bronze = '#B9854A';
  for (const x of [110, 330]) a.solid(S(`${x - 30},300! ${x + 30},300! ${x * 1.2 - 30},408! ${x * 1.2 - 58},408!`), mix(bronze, c.ink, 0.2), { shade: [7, 0] });
  for (const x of [70, 370]) for (const [color, width] of [[c.ink, 26], [bronze, 14]]) a.line(rect(x - 26, 22, 52, 76, 18), color, width);
  a.solid(S('60,90! 380,90! 408,210 350,330 220,360 90,330 32,210'), bronze, { shade: [20, 16], light: [8, 8] });
  a.solid(rect(36, 72, 368, 40, 18), c.gold, { ink: 8, shade: [5, 8], light: [3, 4] });
  a.solid(ellipse(220, 228, 124, 92), '#14163A', { ink: 8, shade: 0 });
});
pic('tripod-brew', [240, 176], null, a => a.fill(ellipse(120, 88, 120, 88), { lin: [0, 0, 0, 176], stops: [[0, '#FFE9A8'], [1, '#F0702F']] }));

// Runs through a relic that could not be raised
pic('relic-crack', [152, 152], null, a => {
  for (const points of ['84,8! 66,44! 88,66! 62,96! 80,144!', '88,66! 118,78! 132,104!', '66,44! 38,52! 22,40!', '62,96! 34,112!'])
    for (const [color, width] of [['#FFF6E0', 13], [c.ink, 6]]) a.line(open(points), color, width);
});
