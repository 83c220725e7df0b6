// What the ultimate skills of water, wind and earth call up: the river dragon, the great fan with its storm, the mountain.
const { pic, piece, S, open, circle, ellipse, rect, both, turned, unite, mix, times, INK } = require('art')(module);

// --- The river dragon: its body lies along a way, from the tail at the left to the neck. Its back is above.
const dragon = { hide: '#3F86DC', deep: '#2A5FB4', lit: '#8CC8FF', belly: '#F2E6C4', mane: '#F4FBFF', maneDark: '#A9CDEA', horn: '#FFD56A' };
pic('river-dragon-body', [1400, 200], null, a => {
  const half = x => 12 + 44 * Math.min(1, Math.max(0, (x - 120) / 520)) ** 0.8 - 8 * Math.max(0, (x - 1000) / 400);
  const edge = (from, to, side, share = 1) => times(15, i => `${from + ((to - from) * i) / 14},${112 + side * share * half(from + ((to - from) * i) / 14)}`).join(' ');
  const body = S(`${edge(110, 1400, -1)}! ${edge(1400, 110, 1)}!`);
  const flames = (from, to, step, tall, lean) => {
    for (let x = to; x >= from; x -= step) {
      const top = 112 - half(x), h = tall * (0.55 + 0.45 * Math.min(1, x / 700));
      a.solid(S(`${x - 26},${top + 14}! ${x - lean * 0.6},${top - h * 0.5} ${x - lean - 16},${top - h}! ${x + 10},${top - h * 0.55} ${x + 34},${top + 14}!`), dragon.mane, { ink: 7, shade: [6, 5], dark: dragon.maneDark });
    }
  };
  flames(150, 1380, 54, 46, 30);
  // the tail ends in a plume of foam
  for (const [points, color] of [['140,100! 90,52 30,40 4,14! 76,10 130,50 166,100!', dragon.mane], ['140,124! 92,160 40,166 8,192! 84,198 136,168 166,124!', dragon.mane], ['160,96! 100,88 50,96 2,104! 52,128 104,134 160,128!', dragon.lit]])
    a.solid(S(points), color, { ink: 8, shade: [7, 6], dark: dragon.maneDark });
  a.solid(body, dragon.hide, { ink: 11, shade: 0, light: [0, 9], bright: dragon.lit });
  a.fill(both(body, S(`${edge(110, 1400, 1, 0.3)}! 1400,220! 110,220!`)), dragon.deep);
  const belly = both(body, S(`${edge(150, 1400, 1, 0.5)}! 1400,220! 150,220!`));
  a.fill(belly, dragon.belly);
  for (let x = 190; x < 1390; x += 30) a.line(open(`${x},${112 + half(x) * 0.52} ${x - 9},${112 + half(x) * 0.78} ${x - 5},${112 + half(x) - 3}`), '#B08A5C', 4);
  a.line(open(edge(150, 1396, 1, 0.5)), INK, 5);
  for (let row = 0; row < 3; row++)
    for (let x = 230 + (row % 2) * 21; x < 1380; x += 42) {
      const y = 112 + half(x) * (-0.62 + row * 0.34), r = half(x) * 0.25;
      a.line(open(`${x - r * 0.5},${y - r} ${x + r},${y} ${x - r * 0.5},${y + r}`), row < 1 ? dragon.deep : '#2452A0', 5);
    }
}, { pixels: 1 });
piece('river-dragon-claw', a => {
  const hide = { ink: 9, shade: [7, 6], dark: dragon.deep, light: [4, 5], bright: dragon.lit };
  a.solid(S('-34,-30 10,-44 40,-18 44,22! 62,52! 30,60! 4,44 -30,26'), dragon.hide, hide);
  for (const [x, y, lean] of [[28, 54, -8], [52, 56, -34], [74, 44, -64]]) a.solid(turned(S(`${x - 11},${y - 8}! ${x + 11},${y - 8}! ${x + 8},${y + 14} ${x - 2},${y + 34}! ${x - 10},${y + 12}`), lean, x, y), dragon.horn, { ink: 6, shade: [4, 3] });
  a.solid(S('-40,-28! -76,-44 -100,-36! -78,-18 -92,-4! -62,2 -34,4!'), dragon.mane, { ink: 7, shade: [4, 5], dark: dragon.maneDark });
});
// 0,0 is where the neck ends
piece('river-dragon-head', a => {
  const hide = { ink: 11, shade: [8, 11], dark: dragon.deep, light: [5, 7], bright: dragon.lit }, foam = { ink: 8, shade: [8, 8], dark: dragon.maneDark };
  // mane, flung back
  for (const points of ['20,-50! -50,-108 -120,-116 -168,-150! -150,-92 -96,-52 -30,0!', '10,30! -60,60 -110,58 -160,86! -120,104 -60,112 20,80!', '0,-20! -70,-56 -130,-46 -186,-58! -150,-14 -90,10 -20,20!', '0,10! -70,16 -120,22 -172,24! -132,56 -70,62 0,50!'])
    a.solid(S(points), dragon.mane, foam);
  // the lower jaw
  a.solid(S('10,20! 60,40 110,74 160,88 206,82! 214,104 180,122 120,122 60,104 10,76 -12,50'), dragon.hide, hide);
  a.fill(S('40,44! 90,66 140,86 198,88! 196,100 140,100 80,84'), '#8E2440');
  a.solid(S('52,40! 104,54 150,62 190,54! 172,84 120,88 70,74'), '#E5607A', { ink: 6, shade: [4, 7] });
  for (const [x, y] of [[116, 88], [150, 94], [184, 90]]) a.solid(S(`${x - 10},${y}! ${x + 2},${y - 26}! ${x + 10},${y + 2}!`), '#FFFFFF', { ink: 5, shade: 0 });
  // horns and ear
  for (const [points, color] of [['44,-78! 16,-130 -30,-158 -92,-166! -60,-186 10,-176 60,-130 78,-86!', dragon.horn], ['-10,-142! -30,-176 -62,-200! -40,-204 0,-184 18,-152!', dragon.horn]]) a.solid(S(points), color, { ink: 9, shade: [6, 8], light: [3, 4] });
  // the upper half
  const upper = S('-24,-34 0,-84 50,-104 96,-98 126,-78 170,-74 204,-96 240,-84 250,-50 232,-26! 180,-10 130,0 84,18 40,46 -10,40');
  for (const [x, y, h] of [[138, -4, 30], [170, -10, 26], [206, -18, 40]]) a.solid(S(`${x - 12},${y - 6}! ${x + 14},${y - 12}! ${x + 4},${y + h}!`), '#FFFFFF', { ink: 6, shade: [3, 0] });
  a.solid(upper, dragon.hide, hide);
  a.fill(both(upper, S('260,-40! 200,-26 140,-14 84,4 40,34 20,60! 300,60!')), dragon.belly);
  a.line(open('232,-30 180,-14 130,-4 84,14 46,42'), INK, 6);
  a.fill(ellipse(226, -66, 8, 6), INK);
  a.line(open('206,-86 214,-74 208,-62'), dragon.deep, 6);
  // eye under a brow of foam
  a.solid(ellipse(92, -48, 25, 22), '#FFF2BE', { ink: 9, shade: 0 });
  a.fill(ellipse(99, -46, 10, 17), INK);
  a.fill(circle(103, -54, 5), '#FFFFFF');
  a.solid(S('48,-66! 70,-96 110,-90 146,-48! 112,-62 84,-68'), dragon.mane, { ink: 8, shade: [4, 6], dark: dragon.maneDark });
  for (const [x, y] of [[0, -40], [22, -62], [6, -6], [34, -10]]) a.line(open(`${x - 6},${y - 11} ${x + 9},${y} ${x - 6},${y + 11}`), dragon.deep, 5);
  // whiskers
  for (const points of ['222,-44 250,-10 290,-8 312,-40 338,-38', '214,-34 226,14 262,34 300,22']) {
    a.line(open(points), INK, 15);
    a.line(open(points), dragon.horn, 7);
  }
});

// --- The great fan, from its inner arc, below, to its outer one: sticks, and a painted leaf between them
pic('fan-folds', [1536, 256], null, a => {
  const folds = 32, wide = 1536 / folds;
  times(folds, i => {
    a.fill(rect(i * wide + wide / 2 - 9, 100, 18, 156), INK);
    a.fill(rect(i * wide + wide / 2 - 5, 100, 10, 156), i % 4 ? '#8A5648' : '#F2B944');
  });
  times(folds, i => a.fill(rect(i * wide, 12, wide, 142), i % 2 ? '#E6F7E2' : '#A4DCBC'));
  // hills in mist, in three washes
  for (const [y, height, color] of [[92, 26, '#6CC09A'], [112, 22, '#3F9A80'], [134, 16, '#2A7068']]) {
    const ridge = times(33, i => `${i * 48},${y - height * Math.abs(Math.sin(i * 1.1 + y)) * (i % 3 ? 1 : 0.3)}`).join(' ');
    a.fill(S(`0,154! ${ridge} 1536,${y}! 1536,154!`), color, { op: 0.8 });
  }
  times(folds, i => a.line(open(`${i * wide},14! ${i * wide},152!`), INK, i % 2 ? 2 : 4, { op: 0.5 }));
  for (const [y, height, color] of [[4, 18, INK], [8, 10, '#F2B944'], [28, 4, '#D13822'], [148, 12, INK], [151, 6, '#F2B944']]) a.fill(rect(0, y, 1536, height), color);
}, { pixels: 1 });
// One stroke of the storm, the faster end at the right
pic('gale', [640, 112], null, a => {
  a.solid(S('8,70! 140,34 330,16 520,20 618,44 630,60 606,72! 540,62 470,70! 520,84 420,98 250,96 110,86'), '#D8F7E4', { ink: 9, shade: [-6, 16], dark: '#5CB494', light: [0, 6], bright: '#FFFFFF' });
  for (const points of ['120,66 300,42 500,40', '200,82 330,68 430,66']) a.line(open(points), '#3F9A80', 6);
}, { pixels: 1 });
piece('twister', a => {
  const funnel = S('-14,0! -36,-60 -30,-130 -74,-190 -72,-270 -138,-340 -146,-420 -226,-500 -270,-620! 270,-620! 226,-490 150,-430 150,-350 84,-290 86,-200 36,-140 42,-60 18,0! 0,14');
  a.solid(funnel, '#55A596', { ink: 12, shade: [30, 4], dark: '#27605E', light: [10, 6], bright: '#A8E6CC' });
  for (const [y, w, lean] of [[-60, 32, 6], [-128, 30, -6], [-190, 70, 8], [-268, 66, -6], [-340, 118, 10], [-424, 120, -8], [-496, 176, 8]]) {
    a.line(open(`${-w},${y - 16} ${-w * 0.4},${y + 16 + lean} ${w * 0.5},${y + 14} ${w},${y - 22}`), '#27605E', 13);
    a.line(open(`${-w * 0.9},${y - 28} ${-w * 0.3},${y + lean} ${w * 0.4},${y - 2}`), '#D8F7E4', 8);
  }
  // it hangs from a cloud as heavy as itself
  const cloud = { ink: 12, shade: [12, 36], dark: '#2B3158', light: [8, 11], bright: '#C4D2F2' };
  a.solid(S('-120,-600 -230,-590 -330,-610 -366,-670 -320,-726 -262,-722 -256,-790 -180,-836 -100,-806 -40,-860 60,-856 104,-800 190,-826 262,-776 256,-716 330,-716 372,-660 330,-606 220,-590 110,-606 0,-584'), '#56648E', cloud);
  a.solid(S('-210,-560 -272,-590 -250,-644 -190,-646 -166,-694 -96,-690 -60,-650 0,-676 74,-650 110,-690 180,-680 196,-636 256,-630 268,-580 200,-556 110,-574 20,-548 -90,-572'), '#7C8DB6', cloud);
  for (const points of ['-262,-722 -220,-722 -206,-690 -232,-676 -248,-696', '256,-716 210,-722 190,-690 216,-668 236,-690', '-100,-806 -78,-776 -100,-750 -126,-766', '104,-800 76,-776 92,-746 120,-756', '-60,-650 -36,-622 -56,-598 -82,-612 -72,-630', '110,-690 84,-660 100,-630 130,-640 124,-662']) a.line(open(points), INK, 8);
});
piece('gust-leaf', a => {
  a.solid(S('-34,4! -10,-18 22,-16 40,-6! 18,12 -10,16'), '#7CC96A', { ink: 7, shade: [4, 7], light: [2, 3] });
  a.line(open('-44,8 -10,0 24,-4'), INK, 4);
});
piece('storm-cloud', a => {
  a.solid(S('-190,0! -214,-40 -180,-78 -140,-74 -130,-130 -70,-160 -16,-134 30,-176 100,-160 118,-104 170,-108 206,-64 184,-14 120,4 40,-6 -40,14 -120,-2'), '#A9BCDC', { ink: 10, shade: [10, 30], dark: '#5D6F9C', light: [7, 9], bright: '#F4FAFF' });
  for (const points of ['-140,-74 -104,-70 -96,-44 -118,-34 -130,-50', '118,-104 78,-104 62,-72 86,-56 102,-74', '-16,-134 -34,-104 -14,-84 8,-96 -2,-112']) a.line(open(points), INK, 7);
});

// --- The mountain, which comes down whole
const pine = (a, x, y, s) => {
  a.solid(rect(x - 4 * s, y - 26 * s, 8 * s, 28 * s), '#6E4638', { ink: 5, shade: 0 });
  for (const [dy, r] of [[-24, 27], [-44, 21], [-62, 14]]) a.solid(ellipse(x + (dy % 3) * 2, y + dy * s, r * s, 12 * s), '#4F9A74', { ink: 6, shade: [4, 5], light: [2, 3] });
};
const cliff = (a, points, color, ridge, ...cuts) => {
  const rock = S(points);
  a.solid(rock, color, { ink: 11, shade: 0, light: [8, 8] });
  a.fill(both(rock, S(ridge)), mix(color, '#3A1E5C', 0.3));
  for (const cut of cuts) a.line(open(cut), mix(color, '#3A1E5C', 0.5), 7);
  return rock;
};
const snow = (a, rock, points) => {
  a.line(both(rock, S(points)), INK, 6);
  a.fill(both(rock, S(points)), '#FFFDF4');
};
piece('mountain', a => {
  const left = cliff(a, '-340,10! -336,-96 -300,-190! -286,-280 -238,-338 -196,-300 -176,-200! -140,-120 -120,10!', '#9C7C86', '-230,-360! -250,-240 -216,-140 -240,20! -100,20! -100,-360!', '-290,-150! -276,-60', '-262,-230! -270,-190');
  snow(a, left, '-320,-360! -150,-360! -176,-262! -212,-288 -226,-244! -250,-280 -286,-240!');
  const right = cliff(a, '120,10! 130,-130 176,-230! 196,-330 236,-384 284,-340 296,-230! 336,-140 350,10!', '#9C7C86', '240,-400! 226,-280 256,-160 230,20! 400,20! 400,-400!', '180,-120! 190,-50', '206,-240! 202,-200');
  snow(a, right, '150,-400! 330,-400! 300,-290! 268,-324 246,-276! 226,-316 190,-270!');
  const main = cliff(a, '-262,16! -250,-80 -214,-150! -206,-236! -160,-282! -152,-380! -104,-430! -92,-520! -46,-574! -26,-650! 6,-690! 40,-622! 60,-560! 92,-516! 98,-430! 140,-384! 150,-296! 204,-236! 214,-140! 248,-80 268,16! 90,34 -90,34', '#B58A68',
    '6,-700! 22,-600 -8,-520! 40,-420 0,-330! 50,-230 14,-140! 56,-60 20,50! 300,50! 300,-700!',
    '-176,-250! -190,-150 -176,-90', '-118,-400! -130,-310 -110,-250', '-96,-190! -110,-90 -96,-30', '-50,-400! -60,-320', '96,-380! 92,-290', '166,-210! 180,-110', '100,-150! 92,-50', '64,-480! 70,-420');
  snow(a, main, '-200,-720! 200,-720! 110,-470! 84,-520 62,-440! 26,-520 -2,-424! -40,-500 -70,-440! -96,-486 -130,-440!');
  // a waterfall, from under the snow
  const fall = S('-30,-330 -4,-344 18,-330! 24,-190 12,-90 30,10! -40,10! -18,-90 -12,-190');
  a.solid(fall, '#A9DBFF', { ink: 8, shade: [7, 0], dark: '#5C92D2' });
  for (const points of ['-4,-280 4,-180 -6,-60', '8,-240 10,-160']) a.line(open(points), '#FFFFFF', 5);
  // ledges with pines, and a gate for whoever dares
  for (const points of ['-214,-160 -170,-186 -110,-176 -84,-150 -130,-136 -180,-138', '74,-262 120,-290 172,-276 186,-250 130,-238', '-140,-340 -104,-366 -56,-350 -46,-328 -100,-322', '96,-96 150,-116 214,-100 226,-74 150,-64'])
    a.solid(S(points), '#6FAE74', { ink: 8, shade: [5, 8], light: [3, 5] });
  pine(a, -176, -160, 1.05), pine(a, -130, -156, 0.8), pine(a, 140, -264, 1), pine(a, -104, -342, 0.8);
  for (const x of [132, 184]) a.solid(rect(x - 5, -152, 10, 68, 3), '#D13822', { ink: 7, shade: [3, 0] });
  a.solid(S('112,-166! 158,-156 204,-166! 200,-144! 158,-138 116,-144!'), '#D13822', { ink: 7, shade: [0, 6], light: [0, 3] });
  a.line(open('130,-126! 186,-126!'), '#D13822', 7);
  // it came down hard: rubble at its foot
  for (const [x, y, r] of [[-290, 8, 44], [-214, 26, 56], [-120, 38, 46], [118, 40, 50], [206, 26, 60], [296, 10, 46], [-20, 40, 38], [52, 44, 30]])
    a.solid(S(`${x - r},${y + 10}! ${x - r * 0.7},${y - r * 0.6}! ${x - r * 0.1},${y - r}! ${x + r * 0.6},${y - r * 0.7}! ${x + r},${y + 8}! ${x},${y + 20}`), r % 4 ? '#A87858' : '#B98A60', { ink: 9, shade: [12, 8], light: [4, 6] });
});
piece('rock-spike', a => {
  const rock = S('-74,0! -66,-60 -44,-92! -36,-70! -22,-160 2,-224! 22,-160 34,-106! 50,-128! 64,-70 78,0! 0,16');
  a.solid(rock, '#8C6A66', { ink: 9, shade: 0, light: [5, 4] });
  a.fill(both(rock, S('2,-240! 10,-150 -6,-90 16,-40 4,30! 100,30! 100,-240!')), '#5C4352');
  for (const points of ['-40,-60! -46,-24', '-14,-130! -22,-80', '34,-80! 40,-36']) a.line(open(points), '#463043', 5);
  a.solid(S('-78,4 -56,-20 -22,-14 -8,4 -40,14'), '#6FAE74', { ink: 6, shade: [3, 4] });
});
// Where it stood
piece('broken-ground', a => {
  const crack = (turn, length, width) => {
    const side = times(7, i => [(length * i) / 6, (i % 2 ? 1 : -1) * length * 0.05 * (i > 0), (width * (6 - i)) / 6]);
    const edge = (list, sign) => list.map(([x, y, half]) => `${x},${y + sign * half}!`).join(' ');
    return turned(S(`${edge(side, -1)} ${edge([...side].reverse(), 1)}`), turn, 0, 0);
  };
  const star = (grown, shorter) => times(11, i => crack(i * 33 + (i % 3) * 9, (i % 2 ? 190 : 290) - shorter, 21 + (i % 3) * 5 + grown)).reduce((one, two) => unite(one, two));
  a.fill(star(9, -12), INK);
  a.fill(star(0, 0), '#E9552F');
  a.fill(star(-8, 30), '#FFB84E');
  a.fill(star(-14, 70), '#FFF6CC');
}, { pixels: 1 });
