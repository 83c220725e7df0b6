// Views of places for the travel and join screens, the tower, and the seal on the ground of a room.
const { pic, piece, body, S, open, polygon, circle, ellipse, spiked, rect, turned, both, mix, times, INK } = require('art')(module);
let seed = 11;
const rnd = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
const glow = (a, x, y, r, color, op = 0.7) => a.fill(circle(x, y, r), { rad: [x, y, r], stops: [[0, color, op], [1, color, 0]] });

/* frames and marks */
pic('scene-frame', [96, 96], [34, 34, 34, 34], a => {
  a.line(rect(6, 6, 84, 84, 14), INK, 11);
  a.line(rect(11, 11, 74, 74, 9), '#F2B944', 2.5);
});
pic('scene-chosen', [96, 96], [34, 34, 34, 34], a => {
  a.line(rect(8, 8, 80, 80, 14), INK, 16);
  a.line(rect(9, 9, 78, 78, 13), '#FFD766', 9);
});
pic('event-mark', [150, 150], null, a => a.solid(spiked(75, 73, 14, 70, 58), '#D13822', { ink: 6, shade: [4, 4] }));
pic('rank-ribbon', [200, 76], [70, 0, 70, 0], a => a.solid(polygon('6,8 194,8 172,37 194,66 6,66 28,37'), '#B5702A', { ink: 6, shade: [0, 6], light: [0, 4] }));

/* views: a sky, a light in it, three ranges of hills, and what the place is known for */
const hills = (y, height, step, sharp) =>
  S(`-40,500! ${times(Math.ceil(1040 / step) + 1, i => `${i * step - 40},${y - (i % 2 ? 0.55 + rnd() * 0.45 : rnd() * 0.25) * height}${sharp ? '!' : ''}`).join(' ')} 1040,500!`);
const pine = (a, x, y, s, color) => times(3, i => a.fill(polygon(`${x},${y - s * (1 - i * 0.24)} ${x + s * (0.2 + i * 0.08)},${y - s * (0.55 - i * 0.27)} ${x - s * (0.2 + i * 0.08)},${y - s * (0.55 - i * 0.27)}`), color));
const roof = (x, y, w, h) => S(`${x - w},${y - h * 0.3}! ${x - w * 0.5},${y - h * 0.45} ${x - w * 0.25},${y - h}! ${x + w * 0.25},${y - h}! ${x + w * 0.5},${y - h * 0.45} ${x + w},${y - h * 0.3}! ${x + w * 0.8},${y}! ${x - w * 0.8},${y}!`);
const pagoda = (a, x, y, w, floors, color) =>
  times(floors, i => {
    const width = w * (1 - i * 0.09), top = y - (i + 1) * w * 0.95;
    a.fill(rect(x - width * 0.6, top, width * 1.2, w), color);
    glow(a, x, top + w * 0.3, w * 0.8, '#FFC765', 0.5);
    a.fill(rect(x - width * 0.22, top + w * 0.1, width * 0.44, w * 0.36, 3), '#FFD98A');
    a.fill(roof(x, top + 2, width * 1.15, w * 0.45), mix(color, INK, 0.35));
  });
const gate = (a, x, y, s, color) => {
  for (const side of [-1, 1]) a.fill(rect(x + side * s * 0.36 - s * 0.04, y - s * 0.9, s * 0.08, s * 0.9), color);
  a.fill(rect(x - s * 0.48, y - s * 0.72, s * 0.96, s * 0.06), color);
  a.fill(S(`${x - s * 0.62},${y - s * 1.02}! ${x},${y - s * 0.95} ${x + s * 0.62},${y - s * 1.02}! ${x + s * 0.56},${y - s * 0.9}! ${x},${y - s * 0.86} ${x - s * 0.56},${y - s * 0.9}!`), color);
};
const sides = (count, draw) => times(count, i => draw(i % 2 ? 700 + rnd() * 250 : 10 + rnd() * 250, 420 + rnd() * 60));
const features = {
  houses: (a, c) => [[110, 44, 2], [250, 38, 1], [400, 46, 3], [560, 40, 1], [700, 44, 2], [850, 40, 1]].forEach(([x, w, n]) => pagoda(a, x, 410, w, n, c)),
  pines: (a, c) => sides(10, (x, y) => pine(a, x, y, 130 + rnd() * 110, c)),
  blossoms: (a, c) => sides(6, (x, y) => (a.line(open(`${x},${y} ${x + 8},${y - 60} ${x},${y - 120}`), c, 12), times(6, i => a.fill(circle(x - 50 + rnd() * 100, y - 170 + rnd() * 60, 36), i % 2 ? '#F2A6B4' : '#FFD3D4')))),
  reeds: (a, c) => sides(36, (at, y, x = 480 + (at - 480) * 1.05 + (at < 480 ? -12 : 12)) => (a.line(open(`${x},${y} ${x + 4},${y - 60} ${x + 16},${y - 120}`), c, 4), a.line(open(`${x + 12},${y - 104} ${x + 19},${y - 132}`), '#E8D4B0', 10))),
  water: a => times(5, i => a.fill(hills(370 + i * 26, 22, 60), mix('#77B9E8', '#24508F', i / 4))),
  gates: (a, c) => [[150, 230], [810, 230]].forEach(([x, s]) => gate(a, x, 440, s, mix('#D13822', c, 0.35))),
  tower: (a, c) => pagoda(a, 640, 470, 66, 7, c),
  bolts: a => [130, 800].forEach(x => (glow(a, x, 150, 170, '#FFF2A0', 0.4), a.fill(polygon(`${x + 20},0 ${x - 40},150 ${x},146 ${x - 36},310 ${x + 52},108 ${x + 10},112 ${x + 62},0`), '#FFF2A0'))),
  flags: a => [[-20, 150, 470, 250], [470, 250, 980, 130]].forEach(([x1, y1, x2, y2]) => {
    const at = t => [x1 + (x2 - x1) * t, y1 + (y2 - y1) * t + Math.sin(t * Math.PI) * 60];
    a.line(open(times(9, i => at(i / 8).join(',')).join(' ')), INK, 5);
    times(13, i => {
      const [x, y] = at((i + 0.5) / 13);
      a.fill(polygon(`${x - 15},${y} ${x + 15},${y} ${x + 17},${y + 40} ${x},${y + 32} ${x - 14},${y + 42}`), ['#4A8FD8', '#FFFFFF', '#E0503C', '#4FA878', '#F2C24A'][i % 5]);
    });
  }),
  gusts: a => times(6, i => a.line(open(`${i * 160},${90 + (i % 3) * 70} ${i * 160 + 90},${70 + (i % 3) * 70} ${i * 160 + 150},${96 + (i % 3) * 70} ${i * 160 + 124},${116 + (i % 3) * 70}`), '#FFFFFF', 6, { op: 0.55 })),
};
const views = {
  town: { sky: ['#1B1F48', '#8A5A9A'], light: '#FFF2BE', land: '#2C2A5C', with: 'houses', specks: '#FFD98A' },
  harbour: { sky: ['#3A3E86', '#F5A57A'], light: '#FFE2A8', land: '#3B3466', with: 'houses water', specks: '#FFD98A' },
  reeds: { sky: ['#6FB2E8', '#E8F4D8'], light: '#FFFBE0', land: '#3F7D5C', with: 'water reeds', specks: '#FFFFFF' },
  blossom: { sky: ['#7A68B8', '#FFC9B0'], light: '#FFF2BE', land: '#54487A', with: 'blossoms', specks: '#FFD3D4' },
  hard: { sky: ['#2A1030', '#B8403C'], light: '#FF9A6A', land: '#2A1830', with: 'reeds', specks: '#FF9A6A' },
  frost: { sky: ['#4A6FB8', '#DCEEFF'], light: '#FFFFFF', land: '#3E5C8C', with: 'pines', specks: '#FFFFFF', peaks: true },
  saddle: { sky: ['#5A64B0', '#FFD0C0'], light: '#FFF6E0', land: '#7A80B8', with: 'flags', specks: '#FFFFFF', peaks: true },
  dunes: { sky: ['#E8864A', '#FFE6A8'], light: '#FFFBE0', land: '#9A5A30', with: 'gates', specks: '#FFF2BE' },
  oasis: { sky: ['#6A3E86', '#FFB86A'], light: '#FFF2BE', land: '#6A3C3C', with: 'houses', specks: '#FFD98A' },
  clouds: { sky: ['#2A2466', '#9AB8F0'], light: '#E8F0FF', land: '#4A4A96', with: 'gates gusts', specks: '#FFFFFF', peaks: true },
  fire: { sky: ['#3A0F22', '#F0702F'], light: '#FFD98A', land: '#3A1420', with: 'gates', specks: '#FFB84A', peaks: true },
  water: { sky: ['#10305E', '#5CC2D8'], light: '#E0FAFF', land: '#143A66', with: 'water gates', specks: '#BFF0FF' },
  wind: { sky: ['#1F6A6A', '#C8F0C0'], light: '#FFFFFF', land: '#1F5448', with: 'pines gusts', specks: '#E0FFD8', peaks: true },
  thunder: { sky: ['#14122E', '#5A50A8'], light: '#B9C2F2', land: '#1A1838', with: 'bolts gates', specks: '#FFF2A0', peaks: true },
  fox: { sky: ['#24184A', '#D8709A'], light: '#FFF2BE', land: '#33204A', with: 'gates blossoms', specks: '#9AE8FF' },
  wrath: { sky: ['#0F0818', '#8A1E3C'], light: '#FF5A5A', land: '#170C20', with: 'gates bolts', specks: '#FF5A5A', peaks: true },
  sky: { sky: ['#0F1130', '#4A5AB0'], light: '#B9C2F2', land: '#1B1F48', with: 'pines', specks: '#FFFFFF', peaks: true },
  tower: { sky: ['#0F1130', '#4A5AB0'], light: '#FFF6E0', land: '#1B1F48', with: 'pines tower', specks: '#FFFFFF', peaks: true },
};
// `pic` is that of the file which the view belongs to.
const view = (pic, name, { sky, light, land, specks, peaks, features: own }) =>
  pic('scene-' + name, [960, 480], null, a => {
    a.fill(rect(0, 0, 960, 480), { lin: [0, 0, 0, 360], stops: [[0, sky[0]], [1, sky[1]]] });
    glow(a, 520, 170, 260, light, 0.55);
    a.fill(circle(520, 170, 74), light, { op: 0.92 });
    [[310, 150, 130], [360, 100, 170], [420, 50, 240]].forEach(([y, height, step], i) => a.fill(hills(y, height, step, peaks && i < 2), mix(sky[1], land, 0.35 + i * 0.3)));
    for (const draw of own) draw(a, mix(land, INK, 0.25));
    times(46, () => a.fill(circle(rnd() * 960, rnd() * 440, 1.5 + rnd() * 2.5), specks, { op: 0.4 + rnd() * 0.5 }));
  }, { pixels: 0.75 });
for (const [name, it] of Object.entries(views)) view(pic, name, { ...it, features: it.with.split(' ').map(one => features[one]) });

/* the tower, floor by floor */
pic('tower-floor', [520, 170], null, a => {
  a.solid(rect(100, 50, 320, 122), '#EBDCBE', { ink: 8, shade: [14, 0] });
  for (const x of [100, 402]) a.solid(rect(x, 50, 18, 122), '#B5412F', { ink: 4, shade: [5, 0] });
  for (const x of [138, 338]) (a.solid(rect(x, 88, 44, 60, 8), '#FFD27A', { ink: 6, shade: null }), a.line(open(`${x + 22},90 ${x + 22},146`), '#8A5648', 4));
  a.solid(S('14,34! 80,34 124,6! 396,6! 440,34 506,34! 470,66! 50,66!'), '#56619C', { ink: 8, light: [0, 6], shade: [0, 10] });
});
pic('tower-top', [520, 170], null, a => {
  glow(a, 260, 50, 60, '#FFF2BE');
  a.solid(S('100,170! 190,140 244,70! 276,70! 330,140 420,170!'), '#56619C', { ink: 8, light: [5, 4], shade: [12, 0] });
  a.solid(circle(260, 50, 26), '#F2B944', { ink: 8, light: [4, 4], shade: [5, 5] });
});

// What a clan keeps alight: a paper lantern as tall as a man, on a foot of stone
body('great-lantern', [
  {
    name: 'Foot',
    parent: null,
    pivot: [0, 0],
    draw: a => {
      a.solid(S('-112,0! 112,0! 88,-46! -88,-46!'), '#8C8AA0', { ink: 11, shade: [12, 8], light: [4, 6] });
      a.solid(rect(-64, -86, 128, 44, 8), '#A5A3B8', { ink: 10, shade: [12, 4] });
    },
  },
  {
    name: 'Lamp',
    parent: 'Foot',
    pivot: [0, -84],
    draw: a => {
      const paper = S('-84,-100! -140,-180 -140,-290 -84,-372! 84,-372! 140,-290 140,-180 84,-100!');
      a.solid(paper, '#FFC765', { ink: 12, shade: [16, 0] });
      a.fill(ellipse(0, -236, 110, 120), { rad: [0, -236, 120], stops: [[0, '#FFF8DC'], [0.6, '#FFE08A'], [1, '#FFC765']] });
      for (const y of [-150, -205, -267, -322]) a.line(open(`${-134 + Math.abs(y + 236) / 5},${y} 0,${y + 12} ${134 - Math.abs(y + 236) / 5},${y}`), '#C8742E', 6);
      for (const [y, w] of [[-104, 188], [-398, 188]]) a.solid(rect(-w / 2, y, w, 34, 8), '#8E3F38', { ink: 11, light: [0, 5] });
      a.line(open('0,-398! 0,-440!'), INK, 14);
      a.solid(circle(0, -446, 18), '#F2B944', { ink: 9, shade: [4, 4] });
    },
  },
], {
  motions: {
    idle: { time: 2.4, loop: true, poses: { 0: { Lamp: -1 }, 0.5: { Lamp: 1, swell: 0.01 } } },
    hurt: { time: 0.3, poses: { 0: {}, 0.3: { Lamp: -9 }, 0.65: { Lamp: 5 }, 1: {} } },
    fall: { time: 0.6, poses: { 0: { Lamp: -6 }, 1: { Lamp: 74 } } },
  },
});

module.exports = { view, features, glow, sides, times, rnd };

/* the evening behind what a window is about (kit/SubjectScene.xml), in parts: the moon keeps to its corner, whatever the shape */
pic('sky-evening', [860, 860], null, a => times(70, () => a.fill(circle(rnd() * 860, rnd() * 620, 1.5 + rnd() * 2.5), '#FFF6E0', { op: 0.25 + rnd() * 0.4 })), { pixels: 0.75 });
pic('evening-moon', [300, 300], null, a => {
  glow(a, 150, 150, 150, '#FFF2BE', 0.45);
  a.fill(circle(150, 150, 56), '#FFF2BE');
});
pic('evening-town', [960, 300], null, a => {
  const all = rect(0, 0, 960, 300);
  [[110, 90, 170], [170, 60, 240]].forEach(([y, height, step], i) => a.fill(both(hills(y, height, step), all), ['#2C2E66', '#23255A'][i]));
  [[90, 40, 2], [230, 34, 1], [370, 42, 3], [590, 42, 2], [730, 36, 1], [870, 44, 3]].forEach(([x, w, n]) => pagoda(a, x, 250, w, n, '#1A1C46'));
  a.fill(both(hills(258, 16, 300), all), '#15173C');
}, { pixels: 0.75 });
