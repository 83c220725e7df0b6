// The toys of the events: wheel, dice, cards, pond and garden, and the banners that lead to them.
const { pic, S, open, polygon, circle, ellipse, rect, turned, moved, mirrored, traced, cut, both, mix, COLOR: c } = require('art')(module);
const { evening, moods } = require('./shop.js');

const down = (from, to, ...colors) => ({ lin: [0, from, 0, to], stops: colors.map((color, i) => [i / (colors.length - 1), color]) });
const around = (x, y, r, degrees) => [x + r * Math.cos((degrees * Math.PI) / 180), y + r * Math.sin((degrees * Math.PI) / 180)];
const heart = (x, y, r) => S(`${x},${y - r * 0.45}! ${x + r * 0.6},${y - r} ${x + r},${y - r * 0.3} ${x},${y + r}! ${x - r},${y - r * 0.3} ${x - r * 0.6},${y - r}`);

// --- The banners: a sign of the icon set before an evening, named after it
const { icons } = require('@iconify-json/game-icons/icons.json');
const sign = (name, x, y, size) => moved(mirrored(traced(/ d="([^"]+)"/.exec(icons[name].body)[1]), size / 512, size / 512, 0, 0), x - size / 2, y - size / 2);
const banners = {
  dusk: { calendar: c.paperLit, cartwheel: c.health, 'dragon-head': c.health },
  river: { moon: c.gold, salmon: '#8FD0FF', 'three-friends': c.gold, 'party-popper': c.health, 'snowflake-2': '#CFF0FF' },
  gold: { 'asian-lantern': c.health, 'rolling-dices': c.paperLit, cat: c.paperLit, 'fox-head': c.enemy },
  plum: { 'pumpkin-lantern': c.enemy, ghost: c.paperLit, 'chocolate-bar': '#D9A066', 'ceremonial-mask': c.gold },
  jade: { watermelon: '#8FE08A', 'scroll-unfurled': c.paperLit, 'lotus-flower': '#FFC2E0' },
};
for (const [mood, signs] of Object.entries(banners))
  for (const [name, color] of Object.entries(signs))
    pic('event-' + name, [936, 240], null, a => {
      evening(a, [936, 240], moods[mood]);
      a.solid(sign(name, 190, 116, 170), color, { light: [3, 3], shade: [5, 5] });
    }, { pixels: 0.7 });
pic('event-poster', [800, 800], null, a => {
  evening(a, [800, 800], moods.plum);
  for (const [x, y, r, color] of [[200, 520, 90, '#FFC2E0'], [610, 500, 100, c.gold], [400, 440, 190, '#E23D6E']])
    a.solid(heart(x, y, r), color, { light: [6, 8], shade: [14, 16] });
}, { pixels: 0.7 });

pic('event-poster-guest', [800, 800], null, a => {
  evening(a, [800, 800], moods.river);
  for (const [y, width, color] of [[560, 560, '#E23D6E'], [430, 410, '#FFC2E0'], [310, 260, c.gold]])
    a.solid(rect(400 - width / 2, y, width, 140, 34), color, { light: [6, 8], shade: [12, 14] });
  for (const x of [320, 400, 480]) {
    a.solid(rect(x - 9, 225, 18, 90, 6), c.paperLit, { light: [2, 3] });
    a.solid(ellipse(x, 200, 15, 26), '#FFC46A', { light: [4, 5] });
  }
}, { pixels: 0.7 });

// --- Attendance
pic('day-stamp', [140, 140], null, a => {
  a.fill(circle(70, 70, 62), c.paperLit, { op: 0.55 });
  a.line(circle(70, 70, 60), c.vermilion, 9);
  for (let i = 0; i < 5; i++) a.fill(circle(...around(70, 70, 25, i * 72 - 90), 17), c.vermilion);
  a.fill(circle(70, 70, 10), c.paperLit);
});
pic('day-ring', [140, 140], [50, 50, 50, 50], a => {
  a.line(rect(8, 8, 124, 124, 34), c.ink, 14);
  a.line(rect(8, 8, 124, 124, 34), c.gold, 8);
});

// --- The wheel: eight fields between the pegs
for (const [name, [rim, dark, light]] of Object.entries({ red: ['#6E2230', '#D1483A', '#FFF0CF'], gold: ['#2C3370', '#F2B944', '#7A52C0'] }))
  pic('wheel-' + name, [800, 800], null, a => {
    a.solid(circle(400, 398, 388), rim, { ink: 14, shade: [0, 0] });
    for (let i = 0; i < 8; i++) {
      const wedge = polygon([[400, 400], around(400, 400, 420, i * 45), around(400, 400, 420, i * 45 + 45)].join(' '));
      a.fill(both(wedge, circle(400, 400, 350)), i % 2 ? light : dark);
    }
    for (let i = 0; i < 8; i++) a.line(open([[400, 400], around(400, 400, 350, i * 45)].join(' ')), c.ink, 6);
    a.line(circle(400, 400, 350), c.ink, 8);
    for (let i = 0; i < 24; i++) a.solid(circle(...around(400, 400, 369, i * 15), i % 3 ? 7 : 13), i % 3 ? '#FFF6E0' : c.gold, { ink: 4, shade: [2, 2] });
  }, { pixels: 1 });
pic('wheel-lights', [800, 800], null, a => {
  for (let i = 0; i < 12; i++) for (const [r, op] of [[30, 0.16], [20, 0.3], [10, 0.9]]) a.fill(circle(...around(400, 400, 369, i * 30), r), '#FFE9A8', { op });
}, { pixels: 0.6 });
pic('wheel-hub', [170, 170], null, a => {
  a.solid(circle(85, 83, 74), c.gold, { light: [4, 5] });
  for (let i = 0; i < 5; i++) a.fill(circle(...around(85, 83, 28, i * 72 - 90), 20), c.vermilion);
  a.fill(circle(85, 83, 12), c.paperLit);
});
pic('wheel-pin', [90, 140], null, a => {
  a.solid(S('45,8 78,40 45,128! 12,40'), c.gold, { light: [3, 4] });
  a.solid(circle(45, 40, 12), c.vermilion, { ink: 5, shade: [2, 2] });
});

// --- The dice board
for (const [times, lines] of Object.entries({ 2: ['94,36 110,18 132,22 136,42 94,92 138,92'], 3: ['96,24 134,24 112,50 136,62 132,90 96,88'] }))
  pic('dice-times-' + times, [160, 110], null, a => {
    for (const [color, width] of [[c.ink, 28], [c.gold, 15]])
      for (const line of ['20,42 64,88', '64,42 20,88', ...lines]) a.line(open(line), color, width);
  });
const pips = [[4], [0, 8], [0, 4, 8], [0, 2, 6, 8], [0, 2, 4, 6, 8], [0, 2, 3, 5, 6, 8]];
pips.forEach((places, face) => pic('die-' + (face + 1), [200, 200], null, a => {
  a.solid(rect(12, 10, 176, 176, 36), '#FFF8E6', { light: [4, 4] });
  for (const place of places) a.fill(circle(52 + (place % 3) * 46, 50 + Math.floor(place / 3) * 46, face ? 16 : 28), face ? c.ink : c.vermilion);
}, { pixels: 1.3 }));
for (const [name, color] of Object.entries({ start: '#FFD98A', item: '#FFF3D8', random: '#D8BCFA', party: '#FFB5B0', onward: '#B4EBC4' }))
  pic('tile-' + name, [142, 142], null, a => {
    a.fill(rect(2, 2, 138, 138, 28), c.ink);
    a.fill(rect(7, 7, 128, 128, 24), mix(color, c.ink, 0.35));
    a.fill(rect(7, 7, 128, 116, 24), color);
  }, { pixels: 1.3 });

// --- The cards
function card(name, top, bottom, line, draw) {
  pic('ghost-card-' + name, [300, 420], null, a => {
    a.fill(rect(2, 2, 296, 416, 30), c.ink);
    a.fill(rect(9, 9, 282, 402, 24), down(0, 420, top, bottom));
    a.line(rect(24, 24, 252, 372, 14), line, 4);
    draw(a);
  }, { pixels: 1.3 });
}
card('back', '#3A2A80', '#1B1F48', c.gold, a => {
  a.line(polygon('150,60 250,210 150,360 50,210'), c.gold, 4);
  a.fill(cut(circle(150, 210, 54), circle(174, 196, 46)), '#FFE9A8');
  for (const [x, y] of [[56, 60], [244, 60], [56, 360], [244, 360]]) a.fill(turned(rect(x - 9, y - 9, 18, 18), 45, x, y), c.gold);
});
card('lose', '#8E97C8', '#4A5498', '#B9C2F2', a => {
  a.solid(S('150,100 216,160 226,310! 190,286! 160,316! 126,286! 76,312! 84,160'), '#F4F6FF', { light: [3, 4] });
  for (const x of [124, 176]) a.fill(ellipse(x, 182, 11, 17), c.ink);
  a.fill(ellipse(150, 228, 14, 11), '#E5405A');
});
card('win', '#FFE9A8', '#F59A38', c.vermilion, a => {
  a.solid(rect(138, 108, 24, 44, 8), '#3FA777', { ink: 8, shade: [3, 3] });
  for (const [x, r] of [[104, 54], [196, 54], [150, 56]]) a.solid(ellipse(x, 226, r, 82), '#F0702F', { ink: 8 });
  for (const shape of ['96,214 116,180 136,214', '164,214 184,180 204,214', '96,244 128,256 150,244 172,256 204,244 182,282 118,282']) a.fill(polygon(shape), '#FFF6B0');
});

// --- The pond
pic('pond-view', [1000, 800], null, a => {
  const water = rect(10, 10, 980, 780, 52);
  a.fill(rect(2, 2, 996, 796, 60), c.ink);
  a.fill(water, down(0, 800, '#58A8E8', '#2A5CB0', '#141E5A'));
  for (let i = 0; i < 26; i++) {
    const x = 60 + ((i * 337) % 800), y = 60 + ((i * 191) % 520);
    a.line(open(`${x},${y} ${x + 24},${y - 6} ${x + 48},${y} ${x + 72},${y - 6}`), '#CFF0FF', 4, { op: 0.25 });
  }
  for (const [x, y, r] of [[110, 110, 64], [200, 170, 40], [880, 150, 70], [900, 330, 44]]) a.solid(ellipse(x, y, r, r * 0.55), '#4FB070', { ink: 6, shade: [6, 6] });
  a.solid(circle(870, 130, 20), '#FFC2E0', { ink: 5, shade: [4, 4] });
  a.line(rect(20, 20, 960, 760, 44), c.gold, 4);
}, { pixels: 0.7 });
pic('fishing-float', [90, 190], null, a => {
  a.solid(rect(40, 8, 10, 90, 5), c.gold, { ink: 7, shade: [2, 2] });
  a.solid(ellipse(45, 130, 34, 48), c.paperLit, { ink: 8 });
  a.fill(both(ellipse(45, 130, 34, 48), rect(0, 60, 90, 72)), c.vermilion);
});
pic('fish-shadow', [400, 200], null, a =>
  a.fill(S('390,100 310,46 240,40! 190,8! 180,48! 90,88! 14,36! 40,100! 14,164! 90,112! 200,152! 210,190! 262,158! 320,150'), '#0F1130', { op: 0.8 }), { pixels: 1 });
pic('hold-open', [60, 60], null, a => a.solid(circle(30, 29, 22), '#2C3370', { ink: 7, shade: [3, 3] }));
pic('hold-failed', [60, 60], null, a => {
  a.solid(circle(30, 29, 23), '#E5405A', { ink: 7, shade: [3, 3] });
  for (const line of ['21,20 39,38', '39,20 21,38']) a.line(open(line), c.paperLit, 6);
});

// --- The garden
pic('farm-meadow', [936, 1100], null, a => {
  const all = rect(0, 0, 936, 1100);
  a.fill(all, down(0, 200, '#7FC0F0', '#FFF0C8'));
  a.fill(circle(790, 70, 42), '#FFF6B0');
  a.fill(both(all, S('-40,1200! -40,120! 200,70 480,130 760,96 980,130! 980,1200!')), down(100, 1100, '#A8D078', '#5FA060'));
  for (let i = 0; i < 70; i++) a.fill(circle(30 + ((i * 379) % 876), 170 + ((i * i * 53) % 900), 5), ['#FFF6E0', '#FFD070', '#FFB5C8'][i % 3]);
}, { pixels: 0.6 });
pic('farm-bed', [400, 230], null, a => {
  a.solid(S('60,30! 340,30! 388,190! 380,214! 20,214! 12,190!'), '#B07A48', { shade: [0, 20] });
  a.fill(polygon('72,44 328,44 366,180 34,180'), '#6E4630');
  for (const [y, half] of [[76, 122], [114, 134], [152, 146]]) a.line(open(`${200 - half},${y} ${200 + half},${y}`), '#8A5C3C', 14);
}, { pixels: 1.2 });
const beds = draw => a => [[110, 96], [230, 96], [56, 150], [170, 150], [284, 150]].forEach(([x, y]) => draw(a, x, y));
const leaves = (a, x, y, r) => [-1, 1].forEach(side =>
  a.solid(S(`${x},${y}! ${x + side * r * 0.2},${y - r * 0.8} ${x + side * r},${y - r}! ${x + side * r * 0.8},${y - r * 0.25}`), '#6CC264', { ink: 6, shade: [3, 3] }));
pic('farm-sprouts', [340, 170], null, beds((a, x, y) => leaves(a, x, y, 34)), { pixels: 1.2 });
// Only the harvest tells what has grown.
pic('farm-crops', [340, 170], null, beds((a, x, y) => {
  a.solid(S(`${x},${y - 88}! ${x + 24},${y - 58} ${x},${y - 30} ${x - 24},${y - 58}`), '#FFD070', { ink: 6, shade: [4, 4], light: [3, 3] });
  [[y - 24, 46], [y, 54]].forEach(([low, r]) => leaves(a, x, low, r));
}), { pixels: 1.2 });
pic('farm-bubble', [120, 136], null, a => a.solid(S('60,8 110,56 76,104! 60,126! 44,104! 10,56'), c.paperLit, { ink: 8, shade: [4, 4] }));

// --- Digits of light, of seven strokes
const strokes = { a: '14,12 50,12', b: '52,14 52,50', c: '52,58 52,94', d: '14,96 50,96', e: '12,58 12,94', f: '12,14 12,50', g: '14,54 50,54' };
'abcdef bc abdeg abcdg bcfg acdfg acdefg abc abcdefg abcdfg'.split(' ').forEach((lit, digit) => pic('lit-' + digit, [64, 108], null, a => {
  for (const [color, width] of [[c.ink, 18], ['#FFD070', 10]]) for (const stroke of lit) a.line(open(strokes[stroke]), color, width);
}));
