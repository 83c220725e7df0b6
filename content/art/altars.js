// Where things are drawn by chance: three halls in the evening, and what stands on their altar: a cup of lots, a nest and
// a screen with somebody's best clothes.
const { pic, S, open, polygon, circle, ellipse, rect, both, cut, moved, turned, mix, times, COLOR: c, INK } = require('art')(module);
const { lamp, rnd } = require('./map.js');
const lacquer = '#B8302A', darkWood = '#6E2A34';
const petals = (a, x, y, r, color, heart = '#F2B944') => {
  times(5, i => a.solid(turned(S(`${x},${y}! ${x - r * 0.62},${y - r * 0.6} ${x - r * 0.3},${y - r * 1.1} ${x},${y - r * 0.94}! ${x + r * 0.3},${y - r * 1.1} ${x + r * 0.62},${y - r * 0.6}`), i * 72, x, y), color, { ink: 4, shade: [2, 3] }));
  a.fill(circle(x, y, r * 0.26), heart);
};

/* --- the hall: pillars and a beam, and the evening behind them */
const branches = {
  pines: (a, side) => {
    a.line(open(`${side < 0 ? -20 : 956},190 ${468 + side * 330},210 ${468 + side * 210},262`), INK, 26);
    a.line(open(`${side < 0 ? -20 : 956},190 ${468 + side * 330},210 ${468 + side * 210},262`), '#6E4638', 14);
    for (const [x, y, r] of [[390, 190, 78], [300, 206, 70], [226, 252, 56], [344, 150, 56]]) a.solid(S(`${468 + side * x - r},${y + 14} ${468 + side * x - r * 0.7},${y - r * 0.4} ${468 + side * x},${y - r * 0.62} ${468 + side * x + r * 0.7},${y - r * 0.36} ${468 + side * x + r},${y + 14} ${468 + side * x},${y + 26}`), '#4F9A74', { ink: 8, shade: [8, 12], light: [4, 6] });
  },
  blossoms: (a, side) => {
    for (const points of [`${side < 0 ? -20 : 956},150 ${468 + side * 360},190 ${468 + side * 270},180 ${468 + side * 190},240`, `${468 + side * 360},190 ${468 + side * 310},260 ${468 + side * 250},290`]) for (const [color, width] of [[INK, 20], ['#7A4A52', 10]]) a.line(open(points), color, width);
    for (const [x, y, r] of [[392, 176, 36], [330, 168, 28], [276, 192, 34], [232, 196, 24], [196, 246, 28], [312, 254, 30], [252, 292, 26], [360, 226, 24]]) petals(a, 468 + side * x, y, r, x % 4 ? '#FFC2D6' : '#FFE3EC');
  },
  flags: (a, side) => times(3, i => {
    const x = 468 + side * (350 - i * 74), y = 120 + i * 12;
    a.line(open(`${x},${y - 60}! ${x},${y}!`), INK, 6);
    a.solid(S(`${x - 28},${y}! ${x + 28},${y}! ${x + 30},${y + 150 - i * 26}! ${x + 2},${y + 130 - i * 26}! ${x - 26},${y + 154 - i * 26}!`), ['#3F6FB8', '#F2B944', '#D8503C'][i], { ink: 7, shade: [7, 10], light: [3, 4] });
    a.solid(circle(x, y + 50, 15), c.paperLit, { ink: 5, shade: [3, 4] });
  }),
};
const hall = (name, [high, low, moon], hills, leaves) => pic(name, [936, 1000], null, a => {
  const all = rect(0, 0, 936, 1000);
  a.fill(all, { lin: [0, 0, 0, 760], stops: [[0, high], [0.6, mix(high, low, 0.6)], [1, low]] });
  times(50, i => a.fill(circle(rnd() * 936, rnd() * 420, 1.6 + rnd() * 2.6), '#FFFFFF', { op: 0.5 }));
  a.fill(circle(468, 400, 440), { rad: [468, 400, 440], stops: [[0, moon, 0.6], [1, moon, 0]] });
  a.fill(S(times(18, i => `${468 + Math.sin(i * 0.349) * (250 + rnd() * 5)},${400 - Math.cos(i * 0.349) * (250 + rnd() * 5)}`).join(' ')), moon, { op: 0.9 });
  for (const [x, y, r] of [[350, 320, 44], [560, 280, 30], [590, 470, 54], [400, 500, 26]]) a.fill(S(`${x - r},${y} ${x - r * 0.2},${y - r * 0.7} ${x + r},${y - r * 0.2} ${x + r * 0.4},${y + r * 0.6} ${x - r * 0.5},${y + r * 0.6}`), mix(moon, low, 0.3), { op: 0.7 });
  // mountains, one behind the other, with mist between them
  [[560, 170, 4], [650, 130, 5], [742, 70, 4]].forEach(([y, height, peaks], row) => {
    const ridge = times(peaks * 2 + 1, i => `${(i * 936) / (peaks * 2)},${i % 2 ? y - height * (0.7 + rnd() * 0.4) : y - height * rnd() * 0.2}${i % 2 && row < 2 && i % 4 === 1 ? '!' : ''}`);
    const range = S(`-60,${y + 160}! -60,${y - 20}! ${ridge.join(' ')} 996,${y - 20}! 996,${y + 160}!`, { tension: 0.24 });
    const color = mix(hills, high, 0.5 - row * 0.24);
    a.line(both(range, all), INK, 9);
    a.fill(both(range, all), color);
    a.fill(both(cut(range, moved(range, 10, 16)), all), mix(color, moon, 0.5));
    a.fill(both(cut(range, moved(range, -26, 4)), all), mix(color, '#1B1640', 0.3));
    for (const x of [80 + row * 130, 520 + row * 60]) a.fill(S(`${x - 170},${y + 26} ${x - 60},${y + 4} ${x + 90},${y + 14} ${x + 210},${y + 2} ${x + 120},${y + 34} ${x - 40},${y + 40}`), mix(moon, low, 0.25), { op: 0.35 });
  });
  for (const side of [-1, 1]) leaves(a, side);
  // the deck, on which the altar stands
  a.solid(polygon('-20,800 956,800 956,1020 -20,1020'), '#9A5E4A', { ink: 12, shade: 0, light: [0, 9], bright: '#D89A6A' });
  for (const y of [836, 886, 948]) a.line(open(`-10,${y}! 946,${y}!`), '#6B3B3A', 6);
  times(16, i => a.line(open(`${(i * 137) % 900},${[806, 842, 892, 954][i % 4]}! ${(i * 137) % 900 - 4},${[832, 882, 944, 1000][i % 4]}!`), '#6B3B3A', 5));
  a.fill(ellipse(468, 850, 350, 46), '#2A1636', { op: 0.4 });
  // pillars, beam, and a rope of straw with paper that keeps bad luck out
  for (const x of [26, 838]) {
    a.solid(rect(x, 40, 72, 800), '#C23C2C', { ink: 11, shade: [20, 0], light: [7, 0] });
    for (const y of [132, 700]) a.solid(rect(x - 7, y, 86, 30, 6), c.gold, { ink: 8, shade: [8, 7], light: [3, 4] });
    a.solid(S(`${x - 18},838! ${x + 90},838! ${x + 100},886! ${x - 28},886!`), '#8C8AA6', { ink: 10, shade: [12, 9], light: [4, 5] });
  }
  a.solid(S('-30,8! 120,30 468,38 816,30 966,8! 966,74! 816,92 468,98 120,92 -30,74!'), '#A83226', { ink: 12, shade: [0, 20], light: [0, 8] });
  a.line(open('-30,66 120,82 468,88 816,82 966,66'), c.gold, 7);
  const rope = open('98,128 280,196 468,216 656,196 838,128');
  a.line(rope, INK, 40);
  a.line(rope, '#E6C684', 28);
  times(36, i => {
    const at = rope.getPointAt((rope.length * (i + 0.5)) / 36);
    a.line(open(`${at.x - 7},${at.y - 12}! ${at.x + 7},${at.y + 12}!`), '#A9763C', 5);
  });
  for (const share of [0.2, 0.4, 0.6, 0.8]) {
    const { x, y } = rope.getPointAt(rope.length * share);
    const slips = [[0, 0], [16, 26], [2, 52], [18, 78]].map(([dx, dy]) => polygon(`${x - 22 + dx},${y + 14 + dy} ${x + 8 + dx},${y + 14 + dy} ${x + 16 + dx},${y + 42 + dy} ${x - 14 + dx},${y + 42 + dy}`));
    for (const slip of slips) a.solid(slip, c.paperLit, { ink: 6, shade: [5, 6] });
  }
  for (const x of [178, 758]) lamp(a, x, 108, 1.9);
}, { pixels: 0.75 });
hall('sky-lots', ['#2A1F5C', '#E0684C', '#FFD9A0'], '#7A3F6A', branches.flags);
hall('sky-nest', ['#0F3350', '#3FA88A', '#EFFFC8'], '#2F7468', branches.pines);
hall('sky-screen', ['#2A1650', '#B05CC0', '#FFD8EC'], '#6E3E96', branches.blossoms);

/* --- the altar, with a candle at each end */
pic('altar-table', [660, 280], null, a => {
  for (const side of [-1, 1]) {
    const x = at => 330 + side * at;
    a.solid(S(`${x(262)},180! ${x(214)},180! ${x(206)},220 ${x(232)},250 ${x(222)},274! ${x(272)},274! ${x(284)},240 ${x(272)},210!`), darkWood, { ink: 10, shade: [8, 4], light: [4, 4] });
    a.solid(circle(x(250), 262, 11), c.gold, { ink: 6, shade: [3, 3] });
  }
  a.solid(S('70,172! 590,172! 580,214 520,208 480,232 420,214 330,238 240,214 180,232 140,208 80,214!'), '#8E2430', { ink: 10, shade: [0, 10], light: [0, 5] });
  for (const side of [-1, 1]) a.line(open(`${330 + side * 250},190 ${330 + side * 210},206 ${330 + side * 190},190 ${330 + side * 206},180 ${330 + side * 216},190`), c.gold, 6);
  a.solid(S('10,116! 34,142 90,148! 570,148! 626,142 650,116! 646,166 600,186! 60,186! 14,166'), lacquer, { ink: 11, shade: [10, 14], light: [4, 7], bright: '#F08A6A' });
  for (const side of [-1, 1]) a.solid(S(`${330 + side * 320},116! ${330 + side * 296},142 ${330 + side * 250},147! ${330 + side * 262},186! ${330 + side * 316},166`), c.gold, { ink: 8, shade: [5, 8], light: [3, 4] });
  a.solid(S('222,146! 438,146! 430,232! 380,226 330,268! 280,226 230,232!'), c.gold, { ink: 9, shade: [9, 10], light: [4, 5] });
  a.line(open('236,160! 242,218 284,212 330,250 376,212 418,218 424,160!'), '#B5412F', 6);
  times(4, i => a.solid(turned(S('330,190! 330,158! 354,174!'), i * 90, 330, 190), i % 2 ? c.paperLit : c.vermilion, { ink: 5, shade: 0 }));
  for (const x of [232, 428]) (a.line(open(`${x},230! ${x},252!`), INK, 9), a.solid(S(`${x - 9},248! ${x + 9},248! ${x + 12},276! ${x - 12},276!`), c.vermilion, { ink: 6, shade: [4, 0] }));
  for (const x of [92, 568]) {
    a.solid(S(`${x - 34},142! ${x + 34},142! ${x + 24},122 ${x + 8},116! ${x + 8},100! ${x - 8},100! ${x - 8},116! ${x - 24},122`), c.gold, { ink: 8, shade: [7, 5], light: [3, 3] });
    a.solid(S(`${x - 14},100! ${x - 14},58 ${x},50 ${x + 14},60! ${x + 14},100!`), c.paperLit, { ink: 7, shade: [6, 0] });
    a.fill(circle(x, 30, 46), { rad: [x, 30, 46], stops: [[0, '#FFE08A', 0.7], [1, '#FFB04A', 0]] });
    a.solid(S(`${x - 11},44 ${x - 8},24 ${x + 2},4! ${x + 13},28 ${x + 9},46`), '#FFC04E', { ink: 5, shade: 0 });
    a.fill(ellipse(x + 1, 36, 5, 9), '#FFFBE0');
  }
}, { pixels: 1 });

/* --- the cup of lots: slips of bamboo, each with something written on it that one may read when it is drawn */
pic('altar-lots', [440, 592], null, a => {
  a.solid(ellipse(220, 282, 144, 38), '#E0A030', { ink: 11, shade: 0 });
  a.fill(ellipse(220, 284, 122, 27), '#3A1020');
  const slip = (tilt, top, color, x = 220) => {
    const put = shape => turned(shape, tilt, x, 470);
    a.solid(put(S(`${x - 14},${top + 12} ${x - 6},${top}! ${x + 8},${top + 3}! ${x + 15},${top + 16}! ${x + 13},330! ${x - 12},330!`)), '#F0D9A4', { ink: 8, shade: [7, 0], dark: '#C99F68', light: [3, 3], bright: '#FFF8E0' });
    a.fill(put(polygon(`${x - 14},${top + 26} ${x + 15},${top + 28} ${x + 14},${top + 44} ${x - 14},${top + 42}`)), color);
    a.fill(put(polygon(`${x - 14},${top + 49} ${x + 14},${top + 51} ${x + 14},${top + 56} ${x - 14},${top + 54}`)), color);
    // words
    for (const [dy, w] of [[72, 6], [86, 8], [98, 5], [114, 8], [130, 6]]) a.line(put(open(`${x - w},${top + dy} ${x},${top + dy - 4} ${x + w - 1},${top + dy + 2}`)), INK, 4);
    a.line(put(open(`${x},${top + 66} ${x - 1},${top + 136}`)), INK, 3);
  };
  for (const [tilt, top, color, x] of [[-31, 150, '#4FA2F2', 206], [30, 144, '#B98CF6', 234], [-22, 112, '#3FA777', 210], [21, 104, '#FC6C82', 230], [-12, 128, '#B98CF6', 214], [11, 132, '#4FA2F2', 226], [-5, 86, '#D13822', 214], [4, 30, '#F2B944', 224]]) slip(tilt, top, color, x);
  // the luckiest of them, with a knot of paper
  const knot = shape => turned(shape, 4, 224, 470);
  a.solid(knot(S('218,112! 176,92 164,112 180,132!')), c.paperLit, { ink: 7, shade: [4, 6] });
  a.solid(knot(S('234,112! 276,90 290,110 272,132!')), c.paperLit, { ink: 7, shade: [4, 6] });
  a.solid(knot(S('210,98! 242,98! 244,126! 208,126!')), c.vermilion, { ink: 7, shade: [5, 5], light: [2, 3] });
  // the cup, its front rim over the slips
  const cup = S('76,284! 130,312 220,322 310,312 364,284! 356,380 342,470 330,546! 280,568 220,572 160,568 110,546! 98,470 84,380');
  a.solid(cup, lacquer, { ink: 13, shade: [34, 10], dark: '#6E1A2C', light: [10, 4], bright: '#F0806A' });
  const wave = (x, y, r) => [r, r * 0.66, r * 0.32].forEach((one, i) => a.line(both(circle(x, y, one), rect(x - one, y - one, one * 2, one)), i ? '#F2B944' : '#FFD98A', i ? 4 : 6));
  times(3, row => times(6 + (row % 2), i => {
    const x = 110 + i * 44 - (row % 2) * 22, y = 548 - row * 20;
    if (x > 124 - row * 5 && x < 316 + row * 5) wave(x, y, 21);
  }));
  a.solid(S('74,276! 130,304 220,314 310,304 366,276! 364,308! 310,336 220,346 130,336 76,308!'), c.gold, { ink: 10, shade: [16, 9], light: [4, 6], bright: '#FFF2BE' });
  times(7, i => a.fill(circle(106 + i * 38, 312 + Math.sin(((i + 0.5) / 7) * Math.PI) * 13, 6), '#B5412F'));
  a.solid(S('100,538! 160,560 220,564 280,560 340,538! 334,566! 280,578 220,580 160,578 106,566!'), c.gold, { ink: 9, shade: [12, 6], light: [3, 4] });
  // its sign, on paper, held by a cord
  a.line(open('88,420 130,436 220,442 310,436 352,420'), INK, 18);
  a.line(open('88,420 130,436 220,442 310,436 352,420'), '#3F6FB8', 9);
  a.solid(S('220,362 276,382 298,434 278,488 220,508 162,488 142,434 164,382'), '#FFF3D6', { ink: 11, shade: [11, 12], light: [4, 5] });
  times(4, i => {
    const leaf = turned(S('220,435! 218,378! 238,376 264,398!'), i * 90, 220, 435);
    a.solid(leaf, i % 2 ? '#3F6FB8' : c.vermilion, { ink: 7, shade: [4, 5], light: [2, 3] });
  });
  a.solid(circle(220, 435, 9), c.gold, { ink: 6, shade: [2, 3] });
  for (const [x, y, lean] of [[338, 430, -6], [354, 424, -16]]) {
    a.line(turned(open(`${x},${y} ${x + 4},${y + 40}`), lean, x, y), INK, 9);
    a.solid(turned(S(`${x - 6},${y + 36}! ${x + 12},${y + 36}! ${x + 16},${y + 92}! ${x + 4},${y + 84} ${x - 10},${y + 92}!`), lean, x, y), '#3F6FB8', { ink: 7, shade: [5, 4], light: [2, 3] });
  }
}, { pixels: 1 });

/* --- the nest: eggs that somebody has painted, on straw and down */
const egg = (a, x, y, s, color, tilt, sign) => {
  const at = ([u, v]) => `${x + u * s},${y + v * s}`, put = shape => turned(shape, tilt, x, y);
  const shell = put(S([[0, -104], [50, -60], [76, 20], [52, 84], [0, 104], [-52, 84], [-76, 20], [-50, -60]].map(at).join(' ')));
  a.solid(shell, c.paperLit, { ink: 11, shade: [16 * s, 14 * s], dark: '#D8B8B0', light: [6 * s, 8 * s], bright: '#FFFFFF' });
  const band = (from, to) => both(shell, put(S(`${at([-100, from])}! ${at([0, from + 16])} ${at([100, from])}! ${at([100, to])}! ${at([0, to + 16])} ${at([-100, to])}!`)));
  a.fill(band(10, 56), color);
  a.fill(both(band(10, 56), put(S([[30, -40], [90, -40], [90, 100], [10, 100]].map(p => at(p) + '!').join(' ')))), mix(color, '#3A1E5C', 0.25));
  for (const y1 of [4, 60]) a.fill(band(y1, y1 + 6), mix(color, '#3A1E5C', 0.3));
  times(5, i => a.fill(both(shell, put(circle(x + (i - 2) * 33 * s, y + (46 - Math.abs(i - 2) * 5) * s, 8 * s))), '#FFF2BE'));
  if (sign) petals(a, x - 4 * s, y - 38 * s, 21 * s, color);
};
pic('draw-egg', [180, 236], null, a => egg(a, 90, 118, 1.04, '#6CC2A0', 0, true));
pic('altar-nest', [540, 480], null, a => {
  egg(a, 136, 268, 1.02, '#4FA2F2', -16);
  egg(a, 410, 272, 0.98, '#FC6C82', 17);
  egg(a, 270, 196, 1.72, '#F2B944', 0, true);
  a.solid(S('22,322! 90,336 180,352 270,356 360,352 450,336 518,322! 496,396 430,448 340,470 200,470 110,448 44,396'), '#A8703A', { ink: 13, shade: [20, 18], light: [5, 7] });
  // straw, woven by a bird that took its time
  times(38, i => {
    const row = i % 4, x = 46 + ((i * 83) % 420), y = 352 + row * 27 + Math.sin((x / 540) * Math.PI) * 16, long = 66 + rnd() * 40, lean = (rnd() - 0.5) * 30;
    if (x < 44 + row * 22 || x + long > 500 - row * 22) return;
    const points = `${x},${y} ${x + long / 2},${y + 9 + lean * 0.2} ${x + long},${y + lean * 0.5}`;
    a.line(open(points), INK, 14);
    a.line(open(points), ['#E2B870', '#C8924C', '#F0D090', '#B07A3E'][i % 4], 8);
  });
  for (const [x, y, turn] of [[34, 330, -30], [64, 318, 14], [506, 330, 28], [474, 316, -16], [120, 338, 4], [410, 340, -8]]) a.solid(turned(S(`${x - 44},${y} ${x - 10},${y - 17} ${x + 40},${y - 4}! ${x},${y + 15}`), turn, x, y), turn % 4 ? '#FFF6E0' : '#7FB86A', { ink: 7, shade: [5, 6] });
  petals(a, 92, 400, 26, '#FFC2D6'), petals(a, 446, 404, 22, '#FFE3EC'), petals(a, 424, 432, 17, '#FFC2D6');
}, { pixels: 1 });

/* --- the screen, painted with a branch, and in front of it a robe on its stand */
pic('altar-screen', [600, 510], null, a => {
  const leaf = ([x1, y1, x2, y2]) => inset => polygon(`${x1 + inset},${y1 + inset} ${x2 - inset},${y2 + inset} ${x2 - inset},${488 - inset} ${x1 + inset},${488 + (y1 - y2) * 0.3 - inset}`);
  for (const [edges, color] of [[[16, 74, 158, 36], '#E8BE78'], [[442, 36, 584, 74], '#E0B26C'], [[158, 36, 442, 36], '#F6D694']]) {
    const shape = leaf(edges);
    a.solid(shape(0), darkWood, { ink: 11, shade: [6, 8], light: [4, 5] });
    a.fill(shape(16), color);
    const [x, , x2] = edges, inner = shape(16);
    a.fill(both(inner, S(`${x - 20},420 ${x + 40},380 ${x + 100},410 ${x + 180},370 ${x2 + 20},400! ${x2 + 20},520! ${x - 20},520!`)), '#8FA8B8', { op: 0.55 });
    a.fill(both(inner, S(`${x - 20},460 ${x + 70},424 ${x + 160},450 ${x2 + 20},430! ${x2 + 20},520! ${x - 20},520!`)), '#5E7C94', { op: 0.6 });
  }
  a.fill(circle(226, 120, 40), '#FFF6E0');
  for (const points of ['20,330 60,250 104,220 150,130', '60,250 50,190 78,140', '580,300 530,250 506,190 460,150', '530,250 560,190 548,140']) for (const [color, width] of [[INK, 14], ['#7A4A52', 7]]) a.line(open(points), color, width);
  for (const [x, y, r] of [[104, 216, 21], [144, 136, 18], [76, 144, 19], [50, 194, 16], [66, 262, 17], [506, 190, 21], [464, 154, 17], [550, 144, 19], [560, 200, 15], [534, 256, 18]]) petals(a, x, y, r, x % 4 ? '#F28CB0' : '#FFD3E0');
  // the robe
  for (const x of [286, 314]) a.line(open(`${x - (x - 300) * 1},96! ${300 + (x - 300) * 6},494!`), INK, 15);
  a.line(open('120,104! 480,104!'), INK, 22);
  a.line(open('122,103! 478,103!'), '#B8794A', 11);
  for (const x of [116, 484]) a.solid(circle(x, 104, 13), c.gold, { ink: 7, shade: [4, 4] });
  const violet = '#7F52C8', cloth = { ink: 11, shade: [13, 10], light: [5, 6] };
  for (const side of [-1, 1]) {
    const x = u => 300 + side * u, sleeve = S(`${x(50)},108! ${x(166)},112! ${x(172)},200 ${x(164)},288! ${x(112)},298 ${x(84)},284! ${x(80)},220 ${x(62)},196!`);
    a.solid(sleeve, violet, cloth);
    a.fill(both(sleeve, S(`${x(60)},256! ${x(120)},266 ${x(180)},252! ${x(180)},310! ${x(60)},310!`)), '#F2B944');
    petals(a, x(128), 188, 21, '#FFD3E0'), petals(a, x(112), 234, 14, '#FFFFFF');
  }
  const gown = S('232,104! 368,104! 384,200 380,300 408,420 418,476! 340,488 260,488 182,476! 192,420 220,300 216,200');
  a.solid(gown, violet, { ...cloth, shade: [20, 10] });
  a.fill(both(gown, S('160,436! 240,452 300,440 370,456 440,438! 440,500! 160,500!')), '#F2B944');
  a.line(both(gown, S('160,436! 240,452 300,440 370,456 440,438! 440,520! 160,520!')), INK, 5);
  for (const [x, y, r] of [[244, 384, 25], [352, 356, 21], [324, 412, 17], [272, 336, 14], [372, 410, 13]]) petals(a, x, y, r, r % 2 ? '#FFD3E0' : '#FFFFFF');
  a.solid(S('254,104! 292,104! 318,170 346,250! 322,250! 286,180'), c.paperLit, { ink: 8, shade: [4, 6] });
  a.solid(S('346,104! 308,104! 284,170 254,250! 280,250! 314,180'), c.paperLit, { ink: 8, shade: [4, 6] });
  a.solid(S('214,232! 300,242 386,232! 386,298! 300,308 214,298!'), c.vermilion, { ink: 10, shade: [10, 10], light: [4, 5] });
  a.line(open('216,266 300,276 384,266'), c.gold, 11);
  a.solid(S('300,246 326,254 330,288 300,300 270,288 274,254'), c.gold, { ink: 8, shade: [6, 7], light: [3, 4] });
}, { pixels: 1 });
