// The pen behind content/art: shapes from a few points, with ink, shade and light put on by rule.
//   const a = new Drawing();
//   a.solid(S('0,0 50,10 60,60! 0,50'), '#D8402A', { light: [4, 5] });
//   a.svg()
// The picture grows with what is drawn. Coordinates: x right, y down, 0,0 = where the thing stands.
const paper = require('paper/dist/paper-core.js');
paper.setup(new paper.Size(4000, 4000));

const INK = '#1E1729',
  DUSK = '#3A1E5C',
  GLOW = '#FFF6DC';
const rgb = color => [1, 3, 5].map(i => parseInt(color.substr(i, 2), 16));
const mix = (a, b, t) =>
  '#' +
  rgb(a)
    .map((v, i) =>
      Math.round(v + (rgb(b)[i] - v) * t)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')
    .toUpperCase();

const times = (n, make) => Array.from({ length: n }, (_, i) => make(i));

/* shapes */
const quiet = { insert: false };
// 'x,y x,y! x,y': a closed curve through the points, with a corner at each '!'
function S(points, { open = false, tension = 0.36 } = {}) {
  const list = points
    .trim()
    .split(/\s+/)
    .map(t => ({ corner: t.endsWith('!'), at: new paper.Point(t.replace('!', '').split(',').map(Number)) }));
  const path = new paper.Path({ closed: !open, ...quiet }),
    n = list.length;
  list.forEach(({ at, corner }, i) => {
    if (corner || (open && (i === 0 || i === n - 1))) return path.add(at);
    const before = list[(i - 1 + n) % n].at,
      after = list[(i + 1) % n].at,
      along = after.subtract(before).normalize();
    path.add(new paper.Segment(at, along.multiply(-at.getDistance(before) * tension), along.multiply(at.getDistance(after) * tension)));
  });
  return path;
}
const open = (points, options) => S(points, { ...options, open: true });
const polygon = points =>
  S(
    points
      .trim()
      .split(/\s+/)
      .map(p => p + '!')
      .join(' '),
  );
const circle = (x, y, r) => new paper.Path.Circle({ center: [x, y], radius: r, ...quiet });
const ellipse = (x, y, rx, ry) => new paper.Path.Ellipse({ center: [x, y], radius: [rx, ry], ...quiet });
// `corners` points on a circle, every second one on a smaller one if there is one
const spiked = (x, y, corners, outer, inner) => {
  const n = inner ? 2 * corners : corners;
  const point = k => {
    const r = inner && k % 2 ? inner : outer,
      turn = (2 * Math.PI * k) / n;
    return `${x + r * Math.sin(turn)},${y - r * Math.cos(turn)}`;
  };
  return polygon(times(n, point).join(' '));
};
const rect = (x, y, w, h, radius = 0) => new paper.Path.Rectangle({ rectangle: new paper.Rectangle(x, y, w, h), radius, ...quiet });
const traced = pathData => new paper.CompoundPath({ ...quiet, pathData }); // from SVG path data
const plate = (x, y, w, h, r) =>
  traced(
    // scooped corners
    `M${x + r} ${y}H${x + w - r}A${r} ${r} 0 0 0 ${x + w} ${y + r}V${y + h - r}A${r} ${r} 0 0 0 ${x + w - r} ${y + h}H${x + r}A${r} ${r} 0 0 0 ${x} ${y + h - r}V${y + r}A${r} ${r} 0 0 0 ${x + r} ${y}Z`,
  );
const changed = (path, change) => {
  const copy = path.clone(quiet);
  change(copy);
  return copy;
};
const moved = (path, x, y) => changed(path, p => p.translate([x, y]));
const turned = (path, degrees, x, y) => changed(path, p => p.rotate(degrees, new paper.Point(x, y)));
const mirrored = (path, sx, sy, x, y) => changed(path, p => p.scale(sx, sy, new paper.Point(x, y)));
const unite = (...paths) => paths.reduce((a, b) => a.unite(b, quiet));
const cut = (path, away) => path.subtract(away, quiet);
const both = (a, b) => a.intersect(b, quiet);

/* SVG text: absolute coordinates, one decimal */
const short = v => String(Math.round(v * 10) / 10);
function data(path) {
  if (path.children) return path.children.map(data).join('');
  const s = path.segments;
  if (!s.length) return '';
  let d = `M${short(s[0].point.x)} ${short(s[0].point.y)}`;
  for (let i = 0; i < (path.closed ? s.length : s.length - 1); i++) {
    const a = s[i],
      b = s[(i + 1) % s.length],
      straight = a.handleOut.isZero() && b.handleIn.isZero();
    if (!straight) d += 'C' + [a.point.add(a.handleOut), b.point.add(b.handleIn), b.point].flatMap(p => [short(p.x), short(p.y)]).join(' ');
    else if (i < s.length - 1) d += `L${short(b.point.x)} ${short(b.point.y)}`;
  }
  return d + (path.closed ? 'Z' : '');
}

class Drawing {
  constructor({ ink = 10, drop = [1, 2.5] } = {}) {
    Object.assign(this, { ink, drop, shapes: [], gradients: [], box: null });
  }

  // paint: a colour, or { lin: [x1, y1, x2, y2] } or { rad: [x, y, r] } with stops: [[offset, colour, opacity]]
  paint(paint) {
    if (typeof paint === 'string') return paint;
    const id = 'g' + (this.gradients.length + 1),
      kind = paint.lin ? 'linear' : 'radial',
      names = paint.lin ? ['x1', 'y1', 'x2', 'y2'] : ['cx', 'cy', 'r'];
    const at = (paint.lin || paint.rad).map((v, i) => `${names[i]}="${short(v)}"`).join(' ');
    const stops = paint.stops
      .map(([offset, color, opacity]) => `<stop offset="${offset}" stop-color="${color}"${opacity === undefined ? '' : ` stop-opacity="${opacity}"`}/>`)
      .join('');
    this.gradients.push(`<${kind}Gradient id="${id}" gradientUnits="userSpaceOnUse" ${at}>${stops}</${kind}Gradient>`);
    return `url(#${id})`;
  }
  add(path, attributes, margin = 0) {
    const room = path.bounds.expand(margin * 2);
    this.box = this.box ? this.box.unite(room) : room;
    this.shapes.push(`<path ${attributes} d="${data(path)}"/>`);
  }
  fill(path, paint, { op } = {}) {
    if (!path.isEmpty()) this.add(path, `fill="${this.paint(paint)}"${op ? ` fill-opacity="${op}"` : ''}`);
  }
  line(path, paint, width, { op, cap = 'round' } = {}) {
    this.add(
      path,
      `fill="none" stroke="${this.paint(paint)}" stroke-width="${width}" stroke-linecap="${cap}" stroke-linejoin="round"${op ? ` stroke-opacity="${op}"` : ''}`,
      width / 2,
    );
  }
  // the ink under a shape lies a little lower, so that the line swells as if a brush had drawn it
  under(path, width = this.ink) {
    this.add(moved(path, ...this.drop), `fill="${INK}" stroke="${INK}" stroke-width="${width}" stroke-linejoin="round"`, width / 2);
  }
  // ink, colour, a crescent of shade at the lower right, and a thin one of light at the upper left
  solid(path, color, { ink = this.ink, shade = [9, 9], light, dark = mix(color, DUSK, 0.32), bright = mix(color, GLOW, 0.45) } = {}) {
    if (ink) this.under(path, ink);
    this.fill(path, color);
    if (shade) this.fill(cut(path, moved(path, -shade[0], -shade[1])), dark);
    if (light) this.fill(cut(path, moved(path, ...light)), bright);
  }
  svg(frame) {
    // frame: [x, y, width, height], else what was drawn
    const b = this.box;
    this.frame = frame || [Math.floor(b.x - 1), Math.floor(b.y - 1), Math.ceil(b.width + 3), Math.ceil(b.height + 3)];
    const defs = this.gradients.length ? `<defs>${this.gradients.join('')}</defs>\n` : '';
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${this.frame[2]}" height="${this.frame[3]}" viewBox="${this.frame.join(' ')}">\n${defs}${this.shapes.join('\n')}\n</svg>\n`;
  }
}
module.exports = { paper, S, open, polygon, circle, ellipse, spiked, rect, traced, plate, moved, turned, mirrored, unite, cut, both, mix, times, Drawing, INK, DUSK };
