// What the gods have around them, and what stands on the White Saddle, above the clouds and in the harbour.
const { piece, S, open, polygon, circle, ellipse, rect, both, cut, moved, turned, unite, mix, times, INK } = require('art')(module);
const { W, lamp } = require('./map.js');
const fire = [[0, '#FFFBD8'], [0.45, '#FFC84E'], [1, '#EF6A2C']];
const flat = { ink: 0, shade: 0 };

/* --- the Kiln Lord's yard */
const kilnDome = S('-118,0! -126,-60 -112,-140 -66,-196! 66,-196! 112,-140 126,-60 118,0!'),
  kilnMouth = S('-46,0! -50,-52 -24,-86 0,-92 24,-86 50,-52 46,0!');
piece('kiln', a => {
  a.solid(rect(-34, -262, 68, 74, 6), '#8E4A3A', { shade: [10, 0], light: [4, 0] });
  a.solid(rect(-42, -272, 84, 20, 6), '#5A5474', { ink: 7, shade: [0, 6], light: [0, 4] });
  a.solid(kilnDome, '#B9603F', { shade: [14, 8], light: [6, 8] });
  [-158, -116, -74, -32].forEach((y, row) => {
    const { left, right } = both(kilnDome, rect(-200, y - 1, 400, 2)).bounds;
    a.line(open(`${left + 6},${y} 0,${y + 8} ${right - 6},${y}`), '#8E4A3A', 4);
    for (let x = -96 + (row % 2) * 24; x < 100; x += 48) if (x > left + 12 && x < right - 12) a.line(open(`${x},${y + 7}! ${x},${y + 42}!`), '#8E4A3A', 3);
  });
  a.line(kilnMouth, INK, 30);
  a.line(kilnMouth, '#E8CFA8', 16);
  a.fill(kilnMouth, INK);
}, { light: a => {
  a.fill(S('-40,0! -34,-40 -18,-30 -8,-68! 8,-34 22,-62! 34,-28 40,0!'), { rad: [0, -10, 60], stops: fire });
  a.fill(S('-24,-266! -30,-296 -10,-330! 8,-300 20,-314! 28,-290 24,-266!'), { rad: [0, -276, 44], stops: fire });
} });
piece('bowls', a => {
  const stack = (x, n, color) => times(n, i => {
    const y = -i * 20;
    a.solid(S(`${x - 36},${y - 28}! ${x + 36},${y - 28}! ${x + 28},${y - 4} ${x + 12},${y + 4} ${x - 12},${y + 4} ${x - 28},${y - 4}`), i % 2 ? mix(color, '#FFF6DC', 0.2) : color, { ink: 6, shade: [8, 4], light: [3, 3] });
    if (i === n - 1) a.solid(ellipse(x, y - 28, 37, 9), mix(color, INK, 0.35), { ink: 6, shade: 0 });
  });
  stack(-44, 3, '#C87A4E');
  stack(46, 4, '#8FA0B8');
  stack(4, 2, '#D8A850');
});
piece('cracks', a => {
  for (const points of ['-230,10 -150,-14 -90,8 -20,-12 50,10 130,-8 220,14', '-90,8 -70,44 -110,74', '50,10 80,52 60,84', '-20,-12 -6,-50 -40,-80'])
    for (const [width, op] of [[22, 0.3], [9, 1]]) a.line(open(points), '#FFFFFF', width, { op });
}, { pixels: 0.6 });

/* --- the Lady's pool */
piece('lotus', a => {
  a.solid(ellipse(0, 4, 120, 30), '#4F8F7A', { ink: 7, shade: [8, 5], light: [3, 4] });
  for (const [x, h, lean] of [[-52, 74, -44], [52, 74, 44], [-28, 94, -22], [28, 94, 22], [0, 104, 0]])
    a.solid(turned(S(`${x * 0.3 - 4},0! ${x * 0.3 - 30},${-h * 0.5} ${x * 0.3},${-h}! ${x * 0.3 + 30},${-h * 0.5} ${x * 0.3 + 4},0!`), lean, x * 0.3, 0), lean ? '#F2A6C4' : '#FFD3E0', { ink: 7, shade: [7, 4], light: [3, 4] });
});
piece('lantern-afloat', a => {
  a.solid(S('-50,-14! 50,-14! 32,12! -32,12!'), '#B8482F', { ink: 7, shade: [4, 5], light: [0, 3] });
  a.solid(rect(-22, -78, 44, 10, 3), '#B8482F', { ink: 6, shade: 0 });
}, { light: a => {
  const paper = S('-26,-70! 26,-70! 34,-42 26,-14! -26,-14! -34,-42');
  a.line(paper, INK, 7);
  a.fill(paper, { rad: [0, -38, 44], stops: [[0, '#FFF6CC'], [0.5, '#FFC765'], [1, '#E8703A']] });
  for (const y of [-52, -32]) a.line(open(`-32,${y} 0,${y + 5} 32,${y}`), '#C8602E', 3);
} });

/* --- the Runner's ridge */
piece('postbox', a => {
  a.solid(rect(-9, -70, 18, 72, 3), W.beam, { ink: 7, shade: [5, 0] });
  a.solid(S('-52,-70! -52,-142 -30,-168 0,-174 30,-168 52,-142 52,-70!'), '#3F9A70', { shade: [12, 8], light: [5, 6] });
  a.fill(rect(-34, -136, 68, 12, 5), INK);
  for (const [x, lean] of [[-16, -12], [14, 10]]) a.solid(turned(rect(x - 18, -162, 36, 32, 2), lean, x, -130), '#FFF4DA', { ink: 5, shade: [4, 3] });
  a.solid(S('-34,-132! 34,-132! 34,-112! -34,-112!'), '#2F7C5C', { ink: 5, shade: 0 });
  a.solid(circle(0, -92, 10), W.gold, { ink: 5, shade: [3, 3] });
});
piece('candles-out', a => {
  for (const [x, h, w] of [[-56, 58, 17], [-16, 92, 19], [26, 70, 17], [62, 44, 16]]) {
    a.line(open(`${x},${-h} ${x + 4},${-h - 14}`), INK, 5);
    a.solid(S(`${x - w},0! ${x - w},${-h + 6}! ${x},${-h - 4} ${x + w},${-h + 4}! ${x + w},0!`), '#F2E6CC', { ink: 7, shade: [7, 3], light: [3, 3] });
    a.line(open(`${x + 4},${-h - 22} ${x + 14},${-h - 40} ${x + 2},${-h - 58} ${x + 16},${-h - 78}`), '#FFFFFF', 5, { op: 0.5 });
  }
});
piece('streamer', a => {
  a.solid(rect(-7, -320, 14, 322, 4), W.beam, { ink: 7, shade: [5, 0] });
  for (const [y, color, long] of [[-306, '#3F9A70', 210], [-246, '#F2B944', 170], [-194, '#E8EEF8', 130]]) {
    a.solid(S(`6,${y}! ${long * 0.4},${y - 14} ${long * 0.7},${y + 6} ${long},${y - 12}! ${long - 22},${y + 14} ${long},${y + 34}! ${long * 0.7},${y + 44} ${long * 0.4},${y + 26} 6,${y + 40}!`), color, { ink: 7, shade: [5, 9], light: [2, 4] });
  }
});

/* --- the Drummer's floor */
piece('stage-drum', a => {
  for (const s of [-1, 1]) a.solid(S(`${70 * s},-30! ${96 * s},-30! ${108 * s},4! ${80 * s},4!`), W.beam, { ink: 7, shade: [5, 0] });
  a.solid(rect(-104, -46, 208, 22, 5), W.beam, { ink: 7, shade: [0, 6], light: [0, 3] });
  a.solid(ellipse(0, -132, 112, 106), '#C2452E', { shade: [12, 12], light: [6, 7] });
  times(16, i => a.fill(circle(Math.sin((i * Math.PI) / 8) * 100, -132 - Math.cos((i * Math.PI) / 8) * 94, 5.5), W.gold));
  a.solid(ellipse(0, -132, 86, 80), '#FFF0D0', { ink: 7, shade: [7, 8] });
  times(3, i => a.fill(turned(moved(S('-22,-42! 10,-46 28,-22 16,-4 -3,-6 -4,-24 3,-36'), 0, -132), i * 120, 0, -132), '#3A3480'));
});
piece('whirl-sign', a => {
  for (const [r, width] of [[500, 20], [440, 6]]) a.line(circle(0, 0, r), '#FFFFFF', width);
  times(3, i => a.fill(turned(S('-190,-350! 80,-380 230,-190 130,-40 -24,-54 -30,-190 24,-290'), i * 120, 0, 0), '#FFFFFF', { op: 0.75 }));
}, { pixels: 0.5 });

/* --- the Keeper's court */
piece('hourglass-broken', a => {
  a.fill(S('40,10! 60,-30 130,-44 210,-20 250,12! 140,26'), '#F0C478');
  const lying = points => turned(S(points), -72, 0, -40);
  const glass = lying('-70,-160! -80,-120 -50,-70 -10,-44 -50,-16 -80,30 -70,72! 70,72! 80,30 50,-16 10,-44 50,-70 80,-120 70,-160!');
  a.under(glass);
  a.fill(glass, '#D8EBEC');
  a.fill(both(glass, lying('0,-200! 90,-200! 90,90! 30,90! 44,0 10,-44 40,-90')), '#F0C478');
  a.line(glass, INK, 4);
  for (const y of [-190, 70]) a.solid(turned(rect(-98, y, 196, 32, 8), -72, 0, -40), '#8C4A2C', { ink: 8, shade: [7, 7], light: [4, 4] });
});
piece('clock-buried', a => {
  const sunk = both(circle(0, -20, 150), rect(-200, -200, 400, 200));
  a.solid(sunk, '#8C4A2C', { shade: [12, 10], light: [6, 8] });
  const face = both(circle(0, -20, 120), rect(-200, -200, 400, 198));
  a.solid(face, '#FFF0D0', { ink: 7, shade: [9, 9] });
  for (const i of [-3, -2, -1, 0, 1, 2, 3]) a.line(turned(open('0,-130! 0,-108!'), i * 30, 0, -20), INK, i % 3 ? 6 : 12);
  a.line(turned(open('0,-20! 0,-96!'), 38, 0, -20), INK, 9);
  a.line(turned(open('0,-20! 0,-74!'), -40, 0, -20), '#B8482F', 11);
  a.solid(S('-186,6! -120,-18 -40,-8 40,-22 120,-10 188,6! 60,20 -60,20'), '#E8BE7C', { ink: 0, shade: [0, 9] });
});

/* --- the Fox's shrine */
piece('stone-fox', a => {
  a.solid(rect(-56, -46, 112, 48, 6), W.stone, { shade: [8, 6], light: [3, 4] });
  a.solid(S('-14,-50! -60,-60 -78,-116 -56,-176! -46,-130 -24,-100!'), '#C9C6D6', { ink: 7, shade: [5, 6], light: [3, 4] });
  a.solid(S('-36,-48! -34,-110 -14,-148 30,-150 40,-96 38,-48!'), '#D8D5E4', { shade: [9, 6], light: [4, 5] });
  a.solid(S('-20,-160! -30,-224! 0,-200! 26,-200! 48,-228! 48,-176! 72,-160! 40,-136 0,-138!'), '#D8D5E4', { shade: [7, 7], light: [3, 5] });
  a.line(open('4,-172! 18,-166!'), INK, 6);
  a.line(open('34,-166! 46,-172!'), INK, 6);
  a.solid(S('-18,-142! 44,-140! 34,-104 12,-94 -10,-106'), '#D13822', { ink: 7, shade: [5, 6], light: [3, 3] });
});
piece('tails-sign', a => {
  a.line(circle(0, 0, 500), '#FFFFFF', 14);
  times(9, i => a.fill(turned(S('0,-90! -50,-190 -58,-290 0,-400 20,-450! 62,-350 50,-220'), i * 40, 0, 0), '#FFFFFF', { op: i ? 0.55 : 1 }));
  a.fill(circle(0, 0, 54), '#FFFFFF', { op: 0.8 });
}, { pixels: 0.5 });

/* --- the Wrath's desk */
piece('quill-stuck', a => {
  const lean = shape => turned(shape, 16, 0, 0);
  a.fill(ellipse(0, 2, 62, 18), '#2C2348');
  a.solid(lean(S('-6,0! 6,0! 14,-60! -10,-60!')), '#E4DCEC', { ink: 7, shade: [4, 0] });
  a.solid(lean(S('-4,-54! -54,-120 -60,-250 -10,-400! 10,-330! 40,-300 44,-220! 30,-200! 40,-150 10,-54!')), '#C23A50', { shade: [10, 6], light: [5, 6] });
  a.line(lean(open('0,-50 -4,-200 -6,-360')), INK, 5);
  for (const y of [-130, -190, -250]) a.line(lean(open(`-4,${y}! -40,${y - 26}!`)), '#8E2440', 4);
});
piece('page-struck', a => {
  // a sheet as large as a room's corner, for the ground
  a.fill(polygon('-230,-128 -80,-140 60,-130 226,-138 232,40 214,136 150,120 90,142 30,122 -40,140 -110,120 -180,140 -236,124 -226,0'), '#FFFFFF');
  for (const y of [-96, -58, -20, 18, 56]) a.line(open(`-190,${y}! ${150 - (y % 5) * 22},${y}!`), '#B9AEC8', 9);
  for (const y of [-92, -16, 60]) a.line(open(`-206,${y + 4} -40,${y - 6} 176,${y + 6}`), '#D8425A', 11);
  a.line(open('-150,-110! 160,104!'), '#D8425A', 15);
  a.line(open('160,-112! -150,100!'), '#D8425A', 15);
}, { pixels: 0.7 });
piece('inkwell-tipped', a => {
  a.fill(S('60,-20! 130,-30 230,-8 250,24 150,40 40,26'), '#2C2348');
  a.fill(S('120,-8! 180,-10 220,6 170,12'), '#5E4C92');
  const lying = shape => turned(shape, 68, 0, -50);
  a.solid(lying(S('-78,-20! 78,-20! 112,40 104,96! -104,96! -112,40')), '#4A6C9E', { shade: [10, 12], light: [5, 6] });
  a.solid(lying(rect(-86, -50, 172, 34, 9)), '#4A6C9E', { ink: 8, shade: [6, 8], light: [3, 4] });
  a.solid(lying(ellipse(0, -50, 70, 16)), '#2C2348', { ink: 7, shade: 0 });
});

/* --- the White Saddle: a bare pass with cairns, where letters come down */
piece('cairn', a => {
  for (const [x, y, rx, ry, color] of [[0, -20, 66, 24, '#A9B4CC'], [-6, -54, 50, 21, '#BCC6DA'], [6, -86, 38, 18, '#A9B4CC'], [0, -114, 26, 14, '#C9D2E4']]) a.solid(ellipse(x, y, rx, ry), color, { ink: 7, shade: [7, 7], light: [3, 5] });
  a.fill(S('-24,-120! -10,-130 8,-130 24,-118 10,-114 -8,-116'), '#FFFFFF');
  a.fill(S('-52,-66 -30,-76 -14,-72 -30,-62'), '#FFFFFF');
});
piece('pass-flags', a => {
  a.line(open('-300,-150 -150,-96 0,-82 150,-96 300,-150'), INK, 5);
  const colors = ['#4A8FD8', '#FFFFFF', '#E0503C', '#4FA878', '#F2C24A'];
  times(11, i => {
    const t = (i - 5) / 5.6, x = t * 290, y = -82 - Math.abs(t) ** 1.8 * 60;
    a.solid(turned(S(`${x - 20},${y}! ${x + 20},${y}! ${x + 24},${y + 44}! ${x + 4},${y + 36} ${x - 16},${y + 46}!`), t * -14, x, y), colors[i % 5], { ink: 5, shade: [4, 5] });
  });
});
piece('snow-bank', a => {
  a.solid(S('-190,6! -150,-34 -84,-46 -20,-74 50,-50 110,-60 160,-24 196,6! 60,16 -60,16'), '#F4F9FF', { ink: 0, shade: [10, 22], dark: '#B4CCE8' });
  a.line(open('-150,-34 -84,-46 -20,-74 50,-50'), '#FFFFFF', 7);
});
piece('snow-letters', a => {
  a.solid(S('-120,8! -90,-18 -20,-30 50,-22 110,-8 126,8! 0,18'), '#F4F9FF', { ink: 0, shade: [6, 12], dark: '#B4CCE8' });
  for (const [x, y, lean, color] of [[-56, -24, -24, '#FFF6E0'], [6, -38, 12, '#DCE6F2'], [58, -22, 34, '#FFF6E0']]) {
    const at = shape => turned(moved(shape, x, y), lean, x, y);
    a.solid(at(rect(-30, -20, 60, 40, 3)), color, { ink: 6, shade: [4, 5] });
    a.line(at(open('-28,-18! 0,4! 28,-18!')), '#BFA376', 4);
    a.fill(at(circle(0, 5, 6)), W.red);
  }
  a.fill(S('-100,8! -60,-8 0,-4 70,-10 112,8! 0,16'), '#F4F9FF');
});
piece('ice', a => {
  a.fill(S('-260,0 -190,-70 -40,-92 130,-84 250,-20 230,54 80,88 -110,82 -230,46'), '#FFFFFF');
  for (const points of ['-150,-20 -60,-4 10,-30 90,-10', '-20,-16 0,30 -30,58', '70,-14 120,20 170,14']) a.line(open(points), '#8CB8E0', 6);
}, { pixels: 0.6 });

/* --- above the clouds */
const puffs = spots => spots.map(([x, y, r]) => circle(x, y, r)).reduce((one, two) => unite(one, two));
piece('cloud', a => {
  const bank = puffs([[-150, -26, 46], [-90, -60, 62], [-14, -84, 72], [66, -62, 60], [130, -30, 48], [-50, -20, 50], [40, -18, 50]]);
  const cloud = cut(bank, rect(-300, 8, 600, 100));
  a.fill(cloud, '#FFFFFF');
  a.fill(both(cloud, S('-260,-6! -130,-20 -40,-8 50,-22 120,-10 260,-18! 260,20! -260,20!')), '#C6D0F4');
});
piece('cloud-tree', a => {
  a.solid(S('-16,0! -10,-60 -18,-110! 18,-110! 12,-60 20,0!'), '#B8A4D8', { shade: [7, 0], light: [3, 0] });
  a.solid(puffs([[-62, -140, 44], [0, -168, 62], [62, -142, 46], [-20, -118, 40], [30, -116, 40]]), '#FFE3F0', { shade: [12, 16], dark: '#D2B4E4', light: [5, 6], bright: '#FFFFFF' });
});
piece('lantern-aloft', a => a.solid(S('-18,-4! 18,-4! 14,8! -14,8!'), '#8A5648', { ink: 6, shade: 0 }), { light: a => {
  const paper = S('-22,-6! -44,-70 -30,-108 0,-118 30,-108 44,-70 22,-6!');
  a.line(paper, INK, 7);
  a.fill(paper, { rad: [0, -24, 96], stops: [[0, '#FFFBE0'], [0.4, '#FFD070'], [1, '#E8703A']] });
  a.line(open('-12,-10! -18,-70 -10,-112'), '#C8602E', 3);
  a.line(open('12,-10! 18,-70 10,-112'), '#C8602E', 3);
} });

/* --- the harbour's ship, which goes to other worlds */
piece('ship', a => {
  a.solid(rect(-9, -420, 18, 390, 5), W.beam, { shade: [6, 0] });
  const sail = S('14,-404! 90,-392 150,-330 164,-240 150,-130! 80,-120 14,-128!');
  a.solid(sail, '#F7E9CB', { shade: [14, 10], light: [6, 6] });
  for (const y of [-340, -276, -212]) a.line(open(`16,${y} 80,${y + 8} ${146 + (y + 340) / 16},${y + 18}`), '#C98A4A', 6);
  a.line(circle(80, -250, 30), W.red, 10);
  a.solid(S('-14,-392! -14,-150! -120,-160 -128,-230 -90,-330'), '#EBCFA0', { shade: [8, 8], light: [4, 5] });
  a.solid(S('-236,-96! -180,-60 -60,-44 80,-44 176,-66 250,-120! 226,-30 176,28 -150,28 -204,-20'), '#A66B4C', { shade: [10, 18], light: [0, 6] });
  a.line(open('-212,-58 -60,-22 100,-22 226,-78'), W.gold, 7);
  for (const x of [-120, -50, 20, 90]) a.solid(circle(x, -6, 10), '#5B3A44', { ink: 5, shade: 0 });
  a.line(open('222,-112! 236,-176! 258,-176!'), INK, 12);
}, { light: a => {
  lamp(a, 262, -166, 1, '#FFC765');
  for (const x of [-120, -50, 20, 90]) a.fill(circle(x, -6, 7), '#FFD98A');
} });
