// Writes content/art: tools/draw/run
const fs = require('fs');
const { Drawing } = require('./pen.js');
const ui = { ...require('./ui.js'), ...require('./grades.js') },
  pieces = require('./map.js'),
  { bodies, motions, skins, inColors } = require('./bodies.js');
const target = __dirname + '/../../content/art/';
const fraction = v => String(+v.toFixed(3));
const lines = [];
const say = (depth, line) => lines.push('  '.repeat(depth) + line);
const write = (folder, name, svg) => fs.writeFileSync(`${target}${folder}/${name}.svg`, svg);
const drawn = (draw, options) => {
  const d = new Drawing(options);
  draw(d);
  return d;
};

function controls() {
  for (const [name, { size, stretch, draw }] of Object.entries(ui)) {
    write('ui', name, drawn(draw).svg([0, 0, ...size]));
    say(2, `<Picture name="${name}" size="${size.join(' ')}"${stretch ? ` stretch="${stretch.join(' ')}"` : ''}/>`);
  }
}

function world(folder) {
  for (const [name, piece] of Object.entries(pieces).filter(([, p]) => p.folder === folder)) {
    const options = { ink: 8, drop: [0.5, 1.5] },
      d = drawn(piece.draw, options),
      light = piece.light && drawn(piece.light, options);
    if (light) d.box = d.box.unite(light.box);
    write(folder, name, d.svg(piece.frame));
    if (light) write(folder, name + '-light', light.svg(d.frame));
    const [x, y, w, h] = d.frame;
    say(2, `<Picture name="${name}" size="${w} ${h}" pivot="${fraction(-x / w)} ${fraction(1 + y / h)}"${light ? ` light="${name}-light"` : ''}${piece.pixels ? ` pixels="${piece.pixels}"` : ''}/>`);
  }
}

function skeleton(name, parts) {
  const pictureOf = p => `${name}-${p.name.replace(/([a-z0-9])([A-Z])/g, '$1-$2').toLowerCase()}`;
  const look = p => {
    if (!p.draw) return '';
    const d = drawn(p.draw, { ink: 13 });
    write('bodies', pictureOf(p), d.svg(p.frame));
    const [x, y, w, h] = d.frame;
    return ` picture="${pictureOf(p)}" pivot="${fraction((p.pivot[0] - x) / w)} ${fraction(1 - (p.pivot[1] - y) / h)}"`;
  };
  const part = (p, from, depth) => {
    const [px, py] = p.pivot,
      children = parts.filter(q => q.parent === p.name);
    const line = `<Part name="${p.name}"${look(p)} at="${px - from[0]} ${from[1] - py}" order="${parts.indexOf(p)}"${p.loose ? ` loose="${p.loose}"` : ''}${p.blinks ? ' blinks="true"' : ''}`;
    if (!children.length) return say(depth, line + '/>');
    say(depth, line + '>');
    children.forEach(child => part(child, p.pivot, depth + 1));
    say(depth, '</Part>');
  };
  say(2, `<Body name="${name}" scale="0.5">`);
  part(
    parts.find(p => !p.parent),
    [0, 0],
    3,
  );
  for (const [skin, colors] of Object.entries(skins[name] || {})) {
    const svg = p => drawn(p.draw, { ink: 13 }).svg(),
      others = parts.filter(p => p.draw && p.name !== 'Pinwheel' && inColors(colors, () => svg(p)) !== svg(p));
    others.forEach(p => write('bodies', `${pictureOf(p)}-${skin}`, inColors(colors, () => svg(p))));
    say(3, `<Skin name="${skin}" ${others.map(p => `${p.name}="${pictureOf(p)}-${skin}"`).join(' ')}/>`);
  }
  for (const p of parts)
    Object.entries(p.forms || {}).forEach(([form, draw], i) => {
      write('bodies', `${pictureOf(p)}-${i + 1}`, drawn(draw, { ink: 13 }).svg(p.frame));
      say(3, `<Skin name="${form}" ${p.name}="${pictureOf(p)}-${i + 1}"/>`);
    });
  const known = turns => Object.entries(turns).filter(([key]) => ['lift', 'swell'].includes(key) || parts.some(p => p.name === key));
  for (const [motion, { time, loop, poses }] of Object.entries(motions[name])) {
    say(3, `<Motion name="${motion}" time="${time}"${loop ? ' loop="true"' : ''}>`);
    for (const at of Object.keys(poses).sort((a, b) => a - b))
      say(4, ['<Pose', `at="${at}"`, ...known(poses[at]).map(([k, v]) => `${k}="${v}"`)].join(' ') + '/>');
    say(3, '</Motion>');
  }
  say(2, '</Body>');
}

function folder(name, pixels, note, fill) {
  fs.rmSync(target + name, { recursive: true, force: true });
  fs.mkdirSync(target + name, { recursive: true });
  say(1, `<Folder name="${name}" pixels="${pixels}">${note && ` <!-- ${note} -->`}`);
  fill();
  say(1, '</Folder>');
}

say(
  0,
  `<!-- Every picture of this folder, with what a file alone does not tell. Written by tools/draw/run: change the lists there.
     stretch = borders that keep their size when the picture grows: left top right bottom, in units. Without it the picture keeps its shape.
     pivot   = the point that is placed or turned, as a fraction of the picture, from its lower left corner.
     at      = the pivot's place, seen from the parent's pivot, y up, in units of the picture. order = drawing order, back to front.
     light   = a second picture of the same size and pivot: what glows. The map's light does not tint it.
     pixels  = how many a unit has in the game's textures.
     loose   = how much a part trails behind what it hangs on; blinks = it shows only while the eyes are closed.
     Motion  = time in seconds; Pose at = share of that time, then degrees for each part, clockwise (what is not named stands at 0);
               lift = the whole body, upwards, in units of the picture; swell = how much higher it is. -->
<Parts>`,
);
folder('ui', 2, '', controls);
folder('map', 1.25, 'pivot = where it stands on the ground', () => world('map'));
folder('fx', 1.25, "never tinted by the map's light; light-pool, sunray and reflection are added to what is below", () => world('fx'));
folder('bodies', 1, 'drawn at twice their size in the field, hence scale', () => Object.entries(bodies).forEach(([name, parts]) => skeleton(name, parts)));
say(0, '</Parts>');
fs.writeFileSync(target + 'parts.xml', lines.join('\n') + '\n');
