// What stands on the first screen: the game's name, written with a brush, and the hero who carries a light.
const { things } = require('art');
const { pic, S, open, circle, ellipse, rect, turned, moved, unite, cut, both, mix, times, bodyCalled, COLOR: c } = require('art')(module);
require('./bodies.js');
require('./lantern.js');

/* --- the name. A stroke of the brush goes through points 'x,y,width'; `dry` leaves streaks where its ink runs out. */
const curve = (p, k, t) => {
  const at = i => p[Math.max(0, Math.min(p.length - 1, i))], [a, b, d, e] = [at(k - 1), at(k), at(k + 1), at(k + 2)];
  return b.map((v, i) => v + 0.5 * t * (d[i] - a[i] + t * (2 * a[i] - 5 * v + 4 * d[i] - e[i] + t * (3 * (v - d[i]) + e[i] - a[i]))));
};
function along(text, x = 0, y = 0) {
  const points = text.split(' ').map(p => p.split(',').map(Number)), line = [], steps = 9;
  for (let k = 0; k < points.length - 1; k++) times(steps, i => line.push(curve(points, k, i / steps)));
  line.push(points[points.length - 1]);
  return line.map(([px, py, w], i) => {
    const [ax, ay] = line[Math.max(0, i - 1)], [bx, by] = line[Math.min(line.length - 1, i + 1)], long = Math.hypot(bx - ax, by - ay) || 1;
    return side => `${x + px - ((by - ay) / long) * w * side},${y + py + ((bx - ax) / long) * w * side}!`; // side: from -0.5 to 0.5
  });
}
const band = (line, from, to) => S([...line.map((at, i) => at(from(i / (line.length - 1)))), ...line.map((at, i) => at(to(i / (line.length - 1)))).reverse()].join(' '));
const streak = (line, [from, side, width]) => band(line.slice(Math.floor(from * (line.length - 1))), t => side - t * width, t => side + t * width);
function stroke(text, dry = []) {
  const line = along(text), pieces = times(Math.ceil((line.length - 1) / 3), i => band(line.slice(i * 3, i * 3 + 5), () => -0.5, () => 0.5));
  return dry.reduce((shape, one) => cut(shape, streak(line, one)), unite(...pieces));
}

const bowl = ['106,-112,24 84,-138,30 54,-142,38 24,-112,46 16,-68,48 32,-24,42 60,-12,34 88,-34,26 104,-74,22'];
const foot = '108,-34,46 122,-10,34 144,-22,18 158,-44,6';
const LETTERS = {
  V: [166, ['-20,-236,40 8,-196,52 34,-140,54 58,-76,48 82,4,12'], ['78,4,8 98,-76,34 126,-160,36 160,-220,34 222,-242,10', [[0.6, -0.16, 0.05], [0.5, 0.14, 0.06]]]],
  e: [124, ['18,-56,22 58,-66,26 100,-92,24'], ['102,-84,18 98,-124,30 62,-144,36 26,-116,46 16,-68,48 34,-24,44 72,-12,34 108,-30,20 138,-62,8']],
  r: [106, ['4,-150,34 20,-112,44 28,-66,46 28,4,34', [[0.72, 0.1, 0.04]]], ['30,-64,18 46,-112,28 74,-138,38 108,-128,44', [[0.6, 0.1, 0.06]]]],
  a: [142, bowl, ['104,-150,34 110,-120,44 108,-80,46 ' + foot]],
  v: [112, ['-6,-150,34 16,-112,44 36,-62,46 58,4,10'], ['56,4,8 74,-60,32 92,-118,34 134,-150,8', [[0.6, 0, 0.07]]]],
  d: [142, bowl, ['152,-262,5 128,-222,34 112,-140,46 ' + foot, [[0, 0, 0]]]],
};
const pinwheel = (a, x, y, size) => {
  times(4, i => {
    const blade = S(`${x},${y}! ${x - 8 * size},${y - 26 * size} ${x + 4 * size},${y - 48 * size} ${x + 38 * size},${y - 60 * size}! ${x + 32 * size},${y - 36 * size} ${x + 28 * size},${y - 14 * size} ${x},${y}!`);
    a.solid(turned(blade, i * 90 + 20, x, y), i % 2 ? c.vermilion : '#DCE6F2', { ink: 11, shade: [4, 4], light: [3, 4] });
  });
  a.solid(circle(x, y, 9 * size), c.gold, { ink: 9, shade: [3, 3] });
};

pic('title-name', [1016, 400], null, a => {
  let x = 62;
  const letters = [...'Veraveda'].map((letter, i) => {
    const [wide, ...strokes] = LETTERS[letter], shape = unite(...strokes.map(one => stroke(...one)));
    shape.scale(0.91, [0, 0]);
    shape.rotate([0, -2, 1, -1, 2, -2, 0, 1][i], [60, -70]);
    shape.translate([x, 306 + [0, 2, -3, 3, -2, 3, -2, 2][i]]);
    x += wide * 0.85;
    return shape;
  });
  const all = unite(...letters);
  // thrown from the first letter to the last but one
  const trail = along('274,96,8 372,62,20 492,46,32 652,66,44');
  const around = unite(...all.children.filter(one => one.clockwise === all.children[0].clockwise)); // without holes
  a.line(moved(around, 2, 12), c.ink, 42);
  a.line(around, c.ink, 40);
  a.line(around, '#D13822', 23);
  a.fill(around, c.ink);
  for (const letter of letters) {
    a.line(moved(letter, 1, 3), c.ink, 12);
    a.fill(letter, { lin: [0, 70, 0, 310], stops: [[0, '#FFF9E6'], [0.45, '#FFE9AC'], [0.72, '#F9C24A'], [1, '#E88C28']] });
    a.fill(cut(letter, moved(letter, -5, -7)), '#B5541E', { op: 0.55 });
    a.fill(cut(letter, moved(letter, 4, 6)), '#FFFFFF', { op: 0.85 });
  }
  const sweep = [[0.1, -0.2, 0.05], [0.3, 0.12, 0.06], [0, 0.34, 0.03]].reduce((shape, one) => cut(shape, streak(trail, one)), band(trail, () => -0.5, () => 0.5));
  a.fill(sweep, { lin: [274, 0, 652, 0], stops: [[0, '#F2B944', 0], [0.5, '#FFD46E', 0.8], [1, '#FFF6DC', 1]] });
  pinwheel(a, 676, 78, 0.95);
});

/* --- the hero, larger than in the field, with a lantern whose light comes from the right */
const hero = bodyCalled('player').parts, size = 1.3;
// A Drawing that puts all that is drawn on `a` through `place`, and lets the lantern light it
const lit = (a, place) => ({
  solid: (shape, color, { ink = 13, shade = [9, 9], light = [3, 4], ...rest } = {}) =>
    a.solid(place(shape), color, {
      ...rest,
      ink: ink * size,
      shade: shade && [-shade[0] * size * 1.3, shade[1] * size],
      light: light && [-light[0] * size * 1.4, light[1] * size * 0.8],
      dark: mix(rest.dark || color, '#2A1E66', 0.4),
      bright: mix(color, '#FFC45E', 0.72),
    }),
  fill: (shape, ...rest) => a.fill(place(shape), ...rest),
  line: (shape, color, width, ...rest) => a.line(place(shape), color, width * size, ...rest),
});
const layer = (name, frame, parts, behind = () => {}) => {
  const [x, y, w, h] = frame;
  const place = (turn, pivot) => shape => {
    const put = turn ? turned(shape, turn, ...pivot) : shape.clone({ insert: false });
    put.scale(size, [0, 0]);
    put.translate([-x * size, -y * size]);
    return put;
  };
  pic(name, [Math.round(w * size), Math.round(h * size)], null, a => {
    behind(lit(a, place(0)));
    for (const part of hero.filter(one => one.name in parts)) part.draw(lit(a, place(parts[part.name], part.pivot)));
  });
};
layer('title-scarf', [-170, -196, 164, 76], { ScarfTail: 0 });
layer('title-body', [-116, -262, 310, 278], { ArmFar: -38, LegFar: 0, LegNear: 0, Hip: 0, Torso: 0, Pinwheel: 0, ArmNear: 0 }, a => {
  for (const [color, width] of [[c.ink, 17], ['#A8703A', 8], ['#E8B870', 3]]) a.line(open('66,-122 106,-160 150,-214 176,-244'), color, width);
});
layer('title-tuft', [-166, -466, 146, 166], { BrushTail: 0 });
layer('title-head', [-118, -370, 240, 214], { Head: 0 });
layer('title-lids', [0, -260, 100, 60], { Lids: 0 });
// the game's own mark, in his hand
pic('title-lantern', [300, 440], null, things.find(one => one.name === 'lantern-lit').draw, { pixels: 0.5 });

// For what should be found, and not seen first
pic('button-quiet', [128, 128], [44, 44, 44, 52], a => {
  a.fill(rect(2, 2, 124, 124, 32), c.ink);
  a.fill(rect(7, 7, 114, 114, 27), '#171B42');
  a.fill(rect(7, 7, 114, 103, 27), { lin: [0, 7, 0, 110], stops: [[0, '#434C92'], [0.36, '#2F3774'], [1, '#2F3774']] });
  a.line(rect(13, 13, 102, 91, 21), '#9AA6E6', 3, { op: 0.45 });
});

pic('title-moon', [760, 760], null, a => {
  a.fill(circle(380, 380, 380), { rad: [380, 380, 380], stops: [[0.7, '#A9B4EC', 0.34], [1, '#A9B4EC', 0]] });
  const moon = circle(380, 380, 286);
  a.fill(moon, { lin: [0, 94, 0, 666], stops: [[0, '#B9C2F2'], [0.6, '#5F69AE'], [1, '#3C4584']] });
  for (const [x, y, rx, ry] of [[250, 240, 70, 40], [500, 300, 90, 54], [360, 420, 60, 30]]) a.fill(both(moon, ellipse(x, y, rx, ry)), '#5F69AE', { op: 0.3 });
}, { pixels: 0.5 });
pic('title-mist', [240, 240], null, a => a.fill(circle(120, 120, 120), { rad: [120, 120, 120], stops: [[0, '#B9C2F2', 1], [0.4, '#B9C2F2', 0.6], [1, '#B9C2F2', 0]] }), { pixels: 0.5 });
