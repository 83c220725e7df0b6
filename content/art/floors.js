// The floors of rooms: each is one large thing that lies only there, on a ground whose edge is left by a broad brush.
// 0,0 is the middle, and a room is 1,612 wide and 1,450 high.
const { piece, S, open, polygon, circle, ellipse, rect, cut, both, moved, turned, unite, mix, times, INK } = require('art')(module);
const { rnd } = require('./map.js');
const [WIDE, HIGH] = [806, 725];
const at = (degrees, share, high = HIGH / WIDE) => [Math.sin((degrees * Math.PI) / 180) * WIDE * share, -Math.cos((degrees * Math.PI) / 180) * WIDE * share * high];
const dot = ([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`;

// One pull of the brush along these points: it swells in the middle, and its hairs part at the end.
function stroke(points, width, { dry = 0.14 } = {}) {
  const line = open(points), n = Math.max(6, Math.min(22, Math.round(line.length / 60)));
  const edge = side =>
    times(n + 1, i => {
      const t = i / n, here = line.getPointAt(line.length * t), normal = line.getNormalAt(line.length * t);
      const half = (width / 2) * (0.35 + 0.65 * Math.sin(Math.PI * Math.min(1, t * 0.8 + 0.16))) * (1 + (rnd() - 0.5) * dry);
      return dot([here.x + normal.x * half * side, here.y + normal.y * half * side]);
    });
  const end = line.getPointAt(line.length), way = line.getTangentAt(line.length * 0.98), across = line.getNormalAt(line.length * 0.98);
  const hairs = [-0.15, -0.05, 0.06, 0.16].map((side, i) => dot([end.x + across.x * width * -side + way.x * width * [0.1, 0.34, 0.06, 0.24][i], end.y + across.y * width * -side + way.y * width * [0.1, 0.34, 0.06, 0.24][i]]) + '!');
  return S([...edge(-1), ...hairs, ...edge(1).reverse()].join(' '));
}
const arc = (from, to, share, wobble = 0.012) => times(9, i => dot(at(from + ((to - from) * i) / 8, share + (rnd() - 0.5) * wobble))).join(' ');

// The ground: strokes around a middle, in close tones, and the shade under its lower edge
function ground(a, color) {
  let whole = ellipse(0, 0, WIDE * 0.93, HIGH * 0.93);
  times(26, i => {
    const from = i * 14 + rnd() * 10;
    whole = unite(whole, stroke(arc(from, from + 22 + rnd() * 16, 0.9 + rnd() * 0.055), 84 + rnd() * 30));
  });
  a.fill(moved(whole, 0, 26), mix(color, '#1B1640', 0.42));
  a.fill(whole, color);
  times(20, i => {
    const from = i * 47 + rnd() * 20, share = 0.24 + (i % 5) * 0.14;
    a.fill(stroke(arc(from, from + 34 + rnd() * 30, share), 70 + rnd() * 50), mix(color, i % 2 ? '#FFF6DC' : '#3A1E5C', 0.07 + rnd() * 0.04));
  });
  return whole;
}
const floor = (name, color, draw) =>
  piece('floor-' + name, a => draw(a, ground(a, color)), { pixels: 0.5, frame: [-880, -800, 1760, 1600] });
const ring = (a, share, width, color, op = 1, parts = 7) =>
  times(parts, i => a.fill(stroke(arc((i * 360) / parts + rnd() * 14, ((i + 0.94) * 360) / parts, share), width * (0.8 + rnd() * 0.4)), color, { op }));

// For rooms that bring their colour
piece('floor-plain', a => void ground(a, '#FFFFFF'), { pixels: 0.5, frame: [-880, -800, 1760, 1600] });

// A seal, white for any colour: a sun, in as many strokes as it has rays
piece('arena-seal', a => {
  const round = (from, to, r) => times(9, i => dot(at(from + ((to - from) * i) / 8, (r + rnd() * 8) / WIDE, 1))).join(' ');
  for (const [r, width, parts] of [[500, 30, 3], [250, 20, 2]]) times(parts, i => a.fill(stroke(round((i * 360) / parts + 4, ((i + 0.97) * 360) / parts, r), width), '#FFFFFF'));
  times(16, i => a.fill(turned(i % 2 ? stroke('4,-300 -6,-360 2,-420', 22) : stroke('-30,-286 22,-350 -14,-410 8,-470', 36), i * 22.5, 0, 0), '#FFFFFF', { op: 0.85 }));
}, { pixels: 0.5 });

// Raked sand within a ring of straw, and the two lines from which one bows
floor('duel', '#CDB48E', a => {
  for (let share = 0.3; share < 0.6; share += 0.06) ring(a, share, 13, '#A98B66', 0.8, 5);
  const bale = (from, to, share) => {
    const rope = stroke(arc(from, to, share, 0), 62, { dry: 0.05 });
    a.solid(rope, '#E8C67E', { ink: 12, shade: [0, 14], dark: '#B07F44', light: [0, 6], bright: '#FFEDB8' });
    for (let turn = from + 2; turn < to - 1; turn += 3.4) a.line(open(`${dot(at(turn, share - 0.03))} ${dot(at(turn + 1.7, share + 0.028))}`), '#A9763C', 7);
  };
  times(8, i => bale(i * 45 + 3, i * 45 + 42, i % 2 ? 0.655 : 0.675));
  for (const x of [-130, 130]) a.fill(stroke(`${x},-78 ${x + 5},0 ${x - 3},80`, 34), '#FFF6E0');
  for (const turn of [0, 90, 180, 270]) {
    const [x, y] = at(turn, 0.665);
    a.solid(polygon(`${x - 34},${y - 30} ${x + 36},${y - 34} ${x + 38},${y + 30} ${x - 32},${y + 34}`), ['#D13822', '#3F6FB8', '#2F7C5C', '#FFF6E0'][turn / 90], { ink: 10, shade: [9, 9], light: [4, 5] });
  }
});

// Mats, the steps that one learns first, and a target that is as hard to miss as a house
floor('training', '#B99A6E', a => {
  times(4, row => times(3 + (row % 3 ? 1 : 0), i => {
    const n = 3 + (row % 3 ? 1 : 0), w = 292, h = 236, x = (i - (n - 1) / 2) * (w + 7) - w / 2, y = (row - 1.5) * (h + 7) - h / 2, j = () => (rnd() - 0.5) * 12;
    const mat = polygon(`${x + j()},${y + j()} ${x + w + j()},${y + j()} ${x + w + j()},${y + h + j()} ${x + j()},${y + h + j()}`);
    a.solid(mat, (i + row) % 2 ? '#C9C684' : '#BDB874', { ink: 9, shade: [8, 10] });
    times(9, k => a.line(open(`${x + 14},${y + 24 + k * 24} ${x + w / 2},${y + 24 + k * 24 + j() * 0.3} ${x + w - 14},${y + 24 + k * 24}`), '#A29C5C', 4));
    for (const side of [y + 13, y + h - 13]) a.line(open(`${x + 12},${side} ${x + w - 12},${side}`), '#3F6F64', 19, { cap: 'butt' });
  }));
  // the target: a straw rope, wound up and dyed
  const round = share => S(times(24, i => dot(at(i * 15, share + (rnd() - 0.5) * 0.008))).join(' '));
  a.fill(moved(round(0.575), 8, 30), mix('#B99A6E', INK, 0.6));
  [[0.57, '#E6C684'], [0.49, '#E6C684'], [0.41, '#4A689E'], [0.33, '#E6C684'], [0.25, '#E6C684'], [0.17, '#C8553C'], [0.085, '#F2D9A0']].forEach(([share, color], row) => {
    a.solid(round(share), color, { ink: row ? 8 : 14, shade: [5, 9], light: [4, 6] });
    const step = 5 / share / 1.7;
    for (let turn = row * 5; turn < 360 + row * 5 - step / 2; turn += step) a.line(open(`${dot(at(turn, share - 0.012))} ${dot(at(turn + step * 0.6, Math.max(share - 0.068, 0.02)))}`), mix(color, '#5B3320', 0.4), 6);
  });
  // what has hit it
  for (const [x, y, turn, color] of [[-52, -60, -30, '#FFF6E0'], [170, 96, 24, '#D13822'], [-250, 170, 8, '#F2B944'], [232, -206, 50, '#FFF6E0']])
    times(4, k => a.solid(turned(S(`${x},${y}! ${x - 12},${y - 44}! ${x + 34},${y - 30}!`), turn + k * 90, x, y), color, { ink: 8, shade: [4, 5] }));
  for (const [x, y, turn] of [[-70, 470, 6], [-18, 420, 10], [470, 60, -80], [430, 104, -84], [-490, -60, 76], [-450, -110, 84]]) {
    a.fill(turned(S(`${x - 17},${y - 30} ${x},${y - 42} ${x + 17},${y - 28} ${x + 12},${y + 4} ${x + 13},${y + 30} ${x - 12},${y + 30} ${x - 10},${y + 4}`), turn, x, y), '#5B3A44', { op: 0.75 });
  }
});

// Under the eaves of the storey below: boards, and the moon with whoever lives in it
floor('tower', '#7E5A5E', a => {
  times(78, i => {
    const [x, y] = at(i * 4.62, 0.93), turn = i * 4.62;
    a.solid(turned(S(`${x - 37},${y + 46}! ${x - 37},${y - 30} ${x},${y - 52} ${x + 37},${y - 30} ${x + 37},${y + 46}!`), turn, x, y), i % 2 ? '#56619C' : '#4A5490', { ink: 8, shade: [8, 4], light: [4, 5] });
  });
  const boards = ellipse(0, 0, WIDE * 0.875, HIGH * 0.87);
  a.solid(boards, '#9A6C5C', { ink: 13, shade: 0 });
  times(13, i => {
    const y = -588 + i * 98;
    if (i % 2) a.fill(both(boards, rect(-900, y, 1800, 98)), '#8C6054');
    a.line(both(boards, rect(-900, y - 1, 1800, 3)), '#5E3E44', 5);
    for (const x of [-420 + (i % 3) * 190, 260 - (i % 2) * 170]) a.line(both(boards, rect(x, y, 2, 98)), '#5E3E44', 5);
  });
  const moon = S(times(24, i => dot(at(i * 15, 0.63 + (rnd() - 0.5) * 0.014))).join(' '));
  a.solid(moon, '#F6EBC6', { ink: 13, shade: [34, 34], dark: '#CDB9A8', light: [10, 12], bright: '#FFFFFF' });
  const sea = '#D9C8A4';
  for (const [x, y, rx, ry] of [[-290, -170, 90, 62], [-330, 60, 56, 40], [250, 260, 96, 54], [330, -40, 48, 36], [-150, 300, 70, 38]]) a.fill(S(`${x - rx},${y} ${x - rx * 0.4},${y - ry} ${x + rx * 0.5},${y - ry * 0.8} ${x + rx},${y + 6} ${x + rx * 0.3},${y + ry} ${x - rx * 0.5},${y + ry * 0.8}`), sea);
  // the hare at its mortar
  const hare = '#A88F9C';
  a.fill(S('-150,180 -176,90 -130,10 -70,-20! -130,-90 -128,-190 -96,-230 -66,-180 -58,-100! -40,-190 0,-236 26,-200 14,-110 -6,-60! 44,-30 50,20 16,46! 110,20 128,44 60,84! 70,150 40,186! -60,200'), hare);
  a.fill(S('130,90! 260,90! 244,150 232,196! 158,196! 146,150'), hare);
  a.fill(stroke('226,-130 200,0 184,100', 34), hare);
  a.fill(circle(4, -8, 8), '#F6EBC6');
});

// Ink on its way down, with all that was ever crossed out
floor('ink', '#33286A', a => {
  const arm = (turn, color, width, op) => {
    const points = times(15, i => dot(at(turn + i * 24, 0.9 - i * 0.058)));
    a.fill(stroke(points.join(' '), width), color, { op });
  };
  times(5, i => arm(i * 72, '#1C1440', 150, 0.8));
  times(5, i => arm(i * 72 + 26, '#5B48A8', 74, 0.85));
  times(5, i => arm(i * 72 + 38, '#9A84E8', 24, 0.9));
  a.fill(S(times(16, i => dot(at(i * 22.5, 0.13 + (rnd() - 0.5) * 0.03))).join(' ')), '#0C0820');
  ring(a, 0.14, 22, '#B9A6FF', 0.9, 3);
  times(17, i => {
    const [x, y] = at(i * 67, 0.86 - i * 0.036), s = 1.25 - i * 0.05, turn = i * 67 + 20;
    const whole = shape => turned(shape, turn, x, y);
    a.solid(whole(polygon(`${x - 62 * s},${y - 40 * s} ${x - 10 * s},${y - 46 * s} ${x + 60 * s},${y - 38 * s} ${x + 64 * s},${y + 38 * s} ${x + 8 * s},${y + 44 * s} ${x - 58 * s},${y + 40 * s}`)), i % 3 ? '#E6DCF2' : '#CFC2E4', { ink: 8, shade: [8, 8] });
    for (const line of [-18, 0, 18]) a.line(whole(open(`${x - 42 * s},${y + line * s}! ${x + (line ? 40 : 22) * s},${y + line * s}!`)), '#6A5A94', 5);
    a.line(whole(open(`${x - 50 * s},${y + 22 * s} ${x},${y - 4 * s} ${x + 52 * s},${y - 24 * s}`)), '#D8425A', 9);
  });
});

// Two old fish sleep under the ice, and frost has written over them
floor('rime', '#A9CBEA', a => {
  a.fill(S(times(20, i => dot(at(i * 18, 0.8 + (rnd() - 0.5) * 0.06))).join(' ')), '#7FAEDC');
  a.fill(S(times(20, i => dot(at(i * 18, 0.72 + (rnd() - 0.5) * 0.08))).join(' ')), '#5F92CC');
  const fish = (turn, skin, spots) => {
    const put = shape => turned(shape, turn, 0, 0), spine = share => at(-78 + share * 128, 0.42 + 0.05 * Math.sin(share * 4));
    const half = share => 14 + 72 * Math.sin(Math.PI * Math.min(1, 0.02 + share * 0.84)) ** 0.9;
    const side = sign => times(13, i => {
      const [x, y] = spine(i / 12), [x2, y2] = spine(i / 12 + 0.01), long = Math.hypot(x2 - x, y2 - y);
      return dot([x - ((y2 - y) / long) * half(i / 12) * sign, y + ((x2 - x) / long) * half(i / 12) * sign]);
    });
    const [tailX, tailY] = spine(0);
    const body = S([...side(1), ...side(-1).reverse()].join(' '));
    const fin = '#7FA6D6';
    a.fill(put(S(`${tailX + 10},${tailY - 20}! ${tailX - 70},${tailY + 30} ${tailX - 96},${tailY + 150}! ${tailX - 10},${tailY + 110} ${tailX + 30},${tailY + 150} ${tailX + 76},${tailY + 170}! ${tailX + 60},${tailY + 70} ${tailX + 24},${tailY - 14}!`)), fin);
    for (const [share, sign] of [[0.62, 1], [0.62, -1], [0.36, 1]]) {
      const [x, y] = spine(share);
      a.fill(put(turned(S(`${x},${y}! ${x + 20},${y + 130 * sign} ${x - 60},${y + 190 * sign}! ${x - 90},${y + 110 * sign} ${x - 60},${y}!`), share * 90 - 50, x, y)), fin);
    }
    a.fill(put(moved(body, 10, 20)), '#3F6EB0');
    a.fill(put(body), skin);
    for (const [share, r] of [[0.2, 50], [0.46, 74], [0.72, 56]]) {
      const [x, y] = spine(share);
      a.fill(put(both(body, S(`${x - r * 1.2},${y - r * 0.2} ${x - r * 0.3},${y - r} ${x + r},${y - r * 0.7} ${x + r * 0.9},${y + r * 0.3} ${x},${y + r * 0.5}`))), spots);
    }
    const [x, y] = spine(0.9);
    for (const dy of [-44, 40]) a.fill(put(circle(x + dy * 0.5, y + dy, 11)), '#24406E');
  };
  fish(0, '#E4EEF8', '#E07A5E');
  fish(180, '#E89A78', '#F8EBDC');
  a.fill(S(times(20, i => dot(at(i * 18, 0.72 + (rnd() - 0.5) * 0.04))).join(' ')), '#CFE6FA', { op: 0.32 });
  // frost: six arms, each with its branches
  times(6, i => {
    const way = (points, width) => a.fill(turned(stroke(points, width), i * 60, 0, 0), '#FFFFFF', { op: 0.92 });
    way('0,-30 4,-260 -2,-560', 26);
    for (const [y, long] of [[-190, 90], [-310, 130], [-430, 90]]) for (const side of [-1, 1]) way(`0,${y} ${side * long * 0.5},${y - long * 0.45} ${side * long},${y - long * 0.75}`, 17);
  });
  times(9, i => {
    const from = at(i * 40 + 12, 0.74), to = at(i * 40 + 22, 0.9), mid = at(i * 40 + 24, 0.82);
    a.line(open(`${dot(from)}! ${dot(mid)}! ${dot(to)}!`), '#FFFFFF', 7, { op: 0.8 });
  });
});

// The largest coin of all. Nobody knows out of whose purse it fell.
floor('coin', '#A87838', a => {
  times(44, i => {
    const [x, y] = at(i * 8.2 + rnd() * 5, 0.84 + (i % 3) * 0.05);
    a.solid(ellipse(x, y, 34, 26), i % 4 ? '#E8AE44' : '#F7D070', { ink: 7, shade: [3, 8], light: [3, 4] });
    a.fill(rect(x - 8, y - 7, 16, 13), '#8A5620');
  });
  const hand = share => S(times(28, i => dot(at((i * 360) / 28, share + (rnd() - 0.5) * 0.008))).join(' '));
  a.fill(moved(hand(0.8), 0, 34), INK);
  a.solid(hand(0.79), '#EDB84E', { ink: 14, shade: [14, 22], light: [10, 13], bright: '#FFF2BE' });
  a.solid(hand(0.68), '#D0913A', { ink: 10, shade: 0, light: [12, 15], dark: '#A86A28', bright: '#9A6226' });
  times(14, i => a.fill(stroke(arc(i * 53, i * 53 + 40, 0.3 + (i % 4) * 0.09), 40), i % 2 ? '#DDA046' : '#C68834', { op: 0.7 }));
  a.solid(polygon('-166,-142 162,-150 168,140 -160,150'), '#EDB84E', { ink: 12, shade: [10, 12], light: [7, 8], bright: '#FFF2BE' });
  a.solid(polygon('-116,-98 112,-104 116,96 -112,104'), '#7A4A24', { ink: 10, shade: 0 });
  a.fill(polygon('-116,-98 112,-104 113,-64 -114,-58'), '#4E2C1C');
  // a wave, a lantern, a mountain and the moon, as it was struck
  const relief = shape => a.solid(shape, '#F7CE6C', { ink: 9, shade: [7, 9], light: [4, 5], bright: '#FFF6D0' });
  relief(S('-74,-230! -100,-300 -78,-376 0,-400 78,-376 100,-300 74,-230!'));
  for (const y of [-270, -312, -354]) a.line(open(`-84,${y} 0,${y + 12} 84,${y}`), '#A86A28', 8);
  relief(polygon('-140,360 -84,262 -44,316 10,214 72,300 92,276 150,360'));
  relief(cut(circle(-330, 0, 86), circle(-286, -18, 74)));
  for (const y of [-54, 0, 54]) relief(stroke(`250,${y} 296,${y - 30} 340,${y + 14} 384,${y - 22} 420,${y}`, 36));
});

// A hand mirror, as it was laid down; `shown` is what one sees in it
const handMirror = (name, color, glass, shown) =>
  floor(name, color, a => {
    const gold = { ink: 14, shade: [14, 18], light: [8, 11], bright: '#FFF2BE' };
    const hand = share => S(times(28, i => dot(at((i * 360) / 28, share + (rnd() - 0.5) * 0.008))).join(' '));
    times(12, i => a.solid(ellipse(...at(i * 30 + 15, 0.83), 74, 66), '#D99A3C', gold));
    a.solid(hand(0.83), '#F2B944', gold);
    times(24, i => a.solid(ellipse(...at(i * 15, 0.775), 15, 14), i % 3 ? '#FFF2BE' : '#D13822', { ink: 6, shade: [4, 5] }));
    const pane = hand(0.72);
    a.solid(pane, glass, { ink: 12, shade: 0, light: [-14, -18], bright: mix(glass, '#FFFFFF', 0.4) });
    shown(a, pane);
  });
handMirror('mirror', '#4E6C8C', '#8FC4E2', (a, pane) => {
  a.fill(both(pane, polygon('-620,180 120,-620 330,-620 -520,360')), '#DDF6FF', { op: 0.7 });
  a.fill(both(pane, polygon('-420,420 430,-520 490,-480 -370,470')), '#DDF6FF', { op: 0.6 });
  for (const points of ['90,-60 200,-190 190,-330 300,-430', '90,-60 260,-20 380,60 540,50', '90,-60 110,120 60,260 130,470', '90,-60 -60,10 -180,-20 -360,120', '200,-190 360,-170 470,-240', '110,120 270,210 330,340', '-60,10 -120,190 -240,290', '260,-20 270,210'])
    for (const [color, width, dy] of [['#FFFFFF', 9, 5], ['#2F4C74', 7, 0]]) a.line(moved(open(points.replace(/ /g, '! ') + '!'), 0, dy), color, width);
});
handMirror('meadow', '#7E9E62', '#7FBE74', (a, pane) => {
  times(22, i => a.fill(both(pane, stroke(arc(i * 61, i * 61 + 40, 0.12 + (i % 6) * 0.1), 74)), i % 2 ? '#94CC80' : '#6CAE6C'));
  a.fill(both(pane, stroke('-620,250 -330,130 -120,190 130,40 330,70 620,-130', 120)), '#EBD3A0');
  times(46, i => {
    const [x, y] = at(i * 137.5, 0.1 + 0.56 * Math.sqrt(i / 46));
    times(5, k => a.fill(turned(ellipse(x, y - 12, 8, 11), k * 72, x, y), ['#FFD3E0', '#FFFFFF', '#FFE08A'][i % 3]));
    a.fill(circle(x, y, 6), '#D8704A');
  });
});

// The ring over the altar has come down, and the candles around it have run
floor('altar', '#54367A', a => {
  ring(a, 0.8, 40, '#3A2260', 0.9, 4);
  times(9, i => {
    const [x, y] = at(i * 40 + 20, 0.83);
    a.solid(S(`${x - 52},${y + 8} ${x - 30},${y - 22} ${x + 20},${y - 26} ${x + 54},${y} ${x + 30},${y + 26} ${x - 22},${y + 28}`), '#E8D8E4', { ink: 8, shade: [5, 9] });
    a.solid(S(`${x - 17},${y}! ${x - 17},${y - 46} ${x},${y - 56} ${x + 17},${y - 42} ${x + 17},${y}!`), '#FFF2E4', { ink: 8, shade: [8, 0] });
    a.solid(S(`${x - 11},${y - 60} ${x - 2},${y - 104}! ${x + 12},${y - 72} ${x + 2},${y - 54}`), '#F0A0FF', { ink: 6, shade: 0 });
  });
  const piece = (from, to, dx, dy, turn) => {
    const outer = times(9, i => at(from + ((to - from) * i) / 8, 0.66)), inner = times(9, i => at(to - ((to - from) * i) / 8, 0.45));
    const crack = ([x, y], k) => `${(x + k).toFixed(1)},${(y - k * 0.6).toFixed(1)}!`;
    const mid = ([x1, y1], [x2, y2]) => [(x1 + x2) / 2, (y1 + y2) / 2];
    const shape = S([crack(outer[0], 0), ...outer.slice(1, 8).map(dot), crack(outer[8], 0), crack(mid(outer[8], inner[0]), 24), crack(inner[0], 0), ...inner.slice(1, 8).map(dot), crack(inner[8], 0), crack(mid(inner[8], outer[0]), -22)].join(' '));
    const put = path => turned(moved(path, dx, dy), turn, dx, dy);
    a.fill(moved(put(shape), 0, 30), '#22143A');
    a.solid(put(shape), '#A89CC8', { ink: 13, shade: [14, 20], light: [8, 10] });
    for (let t = from + 9; t < to - 5; t += 15) {
      const [x, y] = at(t, 0.555);
      a.fill(put(turned(S(`${x - 15},${y + 26}! ${x - 18},${y - 6} ${x},${y - 30}! ${x + 18},${y - 6} ${x + 15},${y + 26}!`), t, x, y)), '#6A5A94');
      a.fill(put(circle(x, y + 2, 7)), '#F0A0FF');
    }
  };
  piece(-44, 40, 6, -14, 3), piece(52, 124, 26, 8, -4), piece(134, 196, -10, 30, 5), piece(208, 258, -34, 14, -6), piece(268, 306, -22, -18, 7);
  a.fill(S('-60,10 -110,-50 -60,-120 20,-140 90,-100 120,-30 80,50 10,90 -40,60'), '#2A1644', { op: 0.7 });
});

// Paving, laid around a bird of embers
floor('ember', '#8A7C8C', a => {
  [[0.84, 30], [0.72, 26], [0.6, 22]].forEach(([share, count], row) => times(count, i => {
    const step = 360 / count, from = i * step + row * 5 + 0.7, to = from + step - 1.4, j = () => (rnd() - 0.5) * 0.014;
    const stone = S([at(from, share + 0.052 + j()), at((from + to) / 2, share + 0.056), at(to, share + 0.052 + j()), at(to - 0.4, share - 0.05 + j()), at((from + to) / 2, share - 0.05), at(from + 0.4, share - 0.05 + j())].map(dot).join(' '), { tension: 0.22 });
    a.solid(stone, ['#B3A2A8', '#A5969E', '#C0AEAE', '#9C8E9C'][Math.floor(rnd() * 4)], { ink: 5, shade: [5, 8], light: [3, 4] });
  }));
  const bed = S(times(22, i => dot(at((i * 360) / 22, 0.52 + (rnd() - 0.5) * 0.012))).join(' '));
  a.solid(bed, '#40304E', { ink: 13, shade: 0, light: [-8, -11], bright: '#6E5470' });
  const glow = { ink: 8, shade: [7, 9] };
  // tail, wings, body: each feather is a tile
  const fire = ['#D8442C', '#F0802F', '#F7B23C'];
  [[-34, 300], [34, 300], [-17, 320], [17, 320], [0, 318]].forEach(([lean, long], i) => {
    const put = shape => turned(shape, -lean, 0, 60);
    a.solid(put(S(`-13,90! -10,${long * 0.55} -38,${long * 0.85} 0,${long + 36}! 38,${long * 0.85} 10,${long * 0.55} 13,90!`)), fire[i % 3], glow);
    a.solid(put(circle(0, long - 24, 15)), '#3F6FB8', { ink: 6, shade: [3, 4] });
  });
  for (const side of [-1, 1]) {
    const feather = (turn, long, color) => a.solid(turned(S(`${side * 10},10! ${side * long * 0.36},-34 ${side * long * 0.72},-40 ${side * long},-${long * 0.2}! ${side * long * 0.82},16 ${side * long * 0.4},32 ${side * 10},40!`), side * turn, 0, 20), color, glow);
    times(6, i => feather(6 - i * 13, 372 - Math.abs(i - 2) * 14, fire[i % 3]));
    times(4, i => feather(-4 - i * 15, 196, fire[(i + 2) % 3]));
  }
  a.solid(S('-96,-150! -66,-186 -22,-168 -20,-120 30,-70 62,0 44,80 0,124 -44,80 -58,10 -34,-50 -62,-112!'), '#F7B23C', { ink: 9, shade: [13, 10], light: [5, 7] });
  for (const [x, y] of [[-14, 0], [16, 4], [0, 36], [-18, 62], [18, 62]]) a.line(open(`${x - 11},${y} ${x},${y + 12} ${x + 11},${y}`), '#D8442C', 6);
  a.solid(S('-90,-160! -136,-140 -92,-132!'), '#FFF2BE', { ink: 7, shade: 0 });
  a.fill(circle(-66, -154, 8), INK);
  for (const turn of [10, 36, 62]) a.solid(turned(S('-58,-176! -66,-214 -50,-240! -38,-210 -42,-174!'), turn, -50, -172), '#D8442C', { ink: 7, shade: [3, 4] });
});

// The sky as it stands over the realm: ways of the wandering stars, drawn by somebody who walked them
floor('realm', '#3D3486', a => {
  a.fill(stroke('-640,330 -380,130 -120,60 130,-90 400,-190 640,-390', 300), '#574CA8');
  a.fill(stroke('-600,300 -360,140 -100,50 150,-100 420,-210 600,-350', 130), '#7C70CC');
  times(150, i => {
    const [x, y] = at(i * 137.5, 0.86 * Math.sqrt((i + 1) / 151));
    a.fill(circle(x, y, 3 + (i % 4) * 1.6), i % 5 ? '#E6DCFF' : '#FFE08A', { op: 0.85 });
  });
  for (const [share, width] of [[0.82, 20], [0.64, 11], [0.46, 13], [0.27, 10]]) ring(a, share, width, '#F2CF7C', 0.9, 3);
  const star = (x, y, r, color) => a.solid(S(times(8, k => { const l = k % 2 ? r * 0.34 : r; return `${x + Math.sin((k * Math.PI) / 4) * l},${y - Math.cos((k * Math.PI) / 4) * l}!`; }).join(' ')), color, { ink: 8, shade: [4, 6] });
  for (const [turn, share, r, color] of [[40, 0.64, 62, '#E8704A'], [205, 0.64, 44, '#7FD0C0'], [300, 0.46, 54, '#6AA8F0'], [120, 0.46, 34, '#FFD3E0'], [160, 0.82, 70, '#C898F0'], [255, 0.82, 46, '#F7C95C'], [350, 0.82, 52, '#8FD67A']]) {
    const [x, y] = at(turn, share);
    a.solid(circle(x, y, r), color, { ink: 11, shade: [r * 0.28, r * 0.28], light: [5, 6] });
    a.fill(both(circle(x, y, r * 0.95), stroke(`${x - r},${y + r * 0.1} ${x},${y + r * 0.4} ${x + r},${y + r * 0.05}`, r * 0.3)), mix(color, '#FFF6DC', 0.45));
    if (r > 60) for (const [c, w] of [[INK, 17], ['#FFE9A8', 8]]) a.line(turned(open(`${x - r * 1.5},${y - 12} ${x - r * 0.9},${y + 14} ${x},${y + 24} ${x + r * 0.9},${y + 14} ${x + r * 1.5},${y - 12}`), -16, x, y), c, w);
  }
  times(12, i => a.solid(turned(S('-34,-40! -46,-96 0,-168! 46,-96 34,-40!'), i * 30, 0, 0), i % 2 ? '#F0922F' : '#F7C95C', { ink: 8, shade: [6, 8] }));
  a.solid(circle(0, 0, 94), '#FFE08A', { ink: 12, shade: [16, 16], light: [7, 9] });
  for (const x of [-30, 30]) a.fill(ellipse(x, -10, 9, 14), INK);
  a.line(open('-26,30 0,44 26,30'), INK, 8);
  for (const points of [[[-560, -180], [-470, -290], [-350, -300], [-290, -410], [-180, -440]], [[330, 330], [430, 250], [520, 270], [560, 150]]]) {
    a.line(open(points.map(p => dot(p) + '!').join(' ')), '#E6DCFF', 5, { op: 0.8 });
    for (const [x, y] of points) star(x, y, 26, '#FFF6DC');
  }
});
