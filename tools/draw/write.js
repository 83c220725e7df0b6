// Draws one file of content/art into a folder: an SVG file for each picture, and parts.xml with what those do not tell.
//   stretch = left top right bottom       pivot = the point that is placed, as a share of the size, from the lower left
//   at = a part's pivot seen from its parent's, y up       order = from back to front
const fs = require('fs');
const path = require('path');
const { Drawing } = require('./pen.js');
const [source, target] = process.argv.slice(2);

const fraction = v => String(+v.toFixed(3));
const lines = [];
const say = (depth, line) => lines.push('  '.repeat(depth) + line);
const write = (name, svg) => fs.writeFileSync(`${target}/${name}.svg`, svg);
const drawn = (draw, options) => {
  const d = new Drawing(options);
  draw(d);
  return d;
};

function pic({ name, size, stretch, draw, pixels }) {
  write(name, drawn(draw).svg([0, 0, ...size]));
  say(1, `<Picture name="${name}" pixels="${pixels}"${stretch ? ` stretch="${stretch.join(' ')}"` : ''}/>`);
}

function piece({ name, draw, light, frame, pixels }) {
  const options = { ink: 8, drop: [0.5, 1.5] },
    d = drawn(draw, options),
    glow = light && drawn(light, options);
  if (glow) d.box = d.box.unite(glow.box);
  write(name, d.svg(frame));
  if (glow) write(name + '-light', glow.svg(d.frame));
  const [x, y, w, h] = d.frame;
  say(1, `<Picture name="${name}" pixels="${pixels}" pivot="${fraction(-x / w)} ${fraction(1 + y / h)}"${glow ? ` light="${name}-light"` : ''}/>`);
}

function inColors(palette, colors, draw) {
  const usual = { ...palette };
  Object.assign(palette, colors);
  const result = draw();
  Object.assign(palette, usual);
  return result;
}

function body({ name, parts, motions, skins, palette, portrait }) {
  const pictureOf = p => `${name}-${p.name.replace(/([a-z0-9])([A-Z])/g, '$1-$2').toLowerCase()}`;
  const pictures = []; // beside those of the parts: what skins put in their place, and the portraits
  // Says where the pivot of the part lies in it; '' when nothing is drawn.
  const paint = (picture, draw, { pivot, frame }) => {
    const d = drawn(draw, { ink: 13 });
    if (!d.box) return '';
    write(picture, d.svg(frame));
    const [x, y, w, h] = d.frame;
    return `pivot="${fraction((pivot[0] - x) / w)} ${fraction(1 - (pivot[1] - y) / h)}"`;
  };
  const look = p => {
    const pivot = p.draw && paint(pictureOf(p), p.draw, p);
    return pivot ? ` picture="${pictureOf(p)}" ${pivot}` : '';
  };
  // Each body and each skin has an atlas of its own, since one that is shown needs none of the others in memory.
  const another = (p, picture, draw, atlas) => {
    const pivot = paint(picture, draw, p);
    if (pivot) pictures.push(`<Picture name="${picture}" ${pivot}${atlas ? ` atlas="${atlas}"` : ''}/>`);
    return `${p.name}="${pivot && picture}"`;
  };
  const paintPortrait = picture => {
    const seen = parts.filter(p => portrait.includes(p.name));
    another(seen[0], picture, a => seen.forEach(p => p.draw(a)));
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
  say(1, `<Body name="${name}" scale="0.5" atlas="${name}">`);
  const root = parts.find(p => !p.parent);
  part(root, [0, 0], 2);
  if (portrait) paintPortrait(`${name}-portrait`);
  for (const [skin, colors] of Object.entries(skins)) {
    const shapes = p => (p.draw ? drawn(p.draw, { ink: 13 }).shapes.join() : ''),
      others = parts.filter(p => p.name !== 'Pinwheel' && inColors(palette, colors, () => shapes(p)) !== shapes(p));
    inColors(palette, colors, () => {
      say(2, `<Skin name="${skin}" ${others.map(p => another(p, `${pictureOf(p)}-${skin}`, p.draw, `${name}-${skin}`)).join(' ')}/>`);
      if (portrait) paintPortrait(`${name}-portrait-${skin}`);
    });
  }
  for (const p of parts)
    Object.entries(p.forms || {}).forEach(([form, draw], i) => say(2, `<Skin name="${form}" ${another(p, `${pictureOf(p)}-${i + 1}`, draw, name)}/>`));
  const known = turns => Object.entries(turns).filter(([key]) => ['lift', 'swell'].includes(key) || parts.some(p => p.name === key));
  for (const [motion, { time, loop, poses }] of Object.entries(motions)) {
    say(2, `<Motion name="${motion}" time="${time}"${loop ? ' loop="true"' : ''}>`);
    for (const at of Object.keys(poses).sort((a, b) => a - b))
      say(3, ['<Pose', `at="${at}"`, ...known(poses[at]).map(([k, v]) => `${k}="${v}"`)].join(' ') + '/>');
    say(2, '</Motion>');
  }
  say(1, '</Body>');
  pictures.forEach(line => say(1, line));
}

require(path.resolve(source));
say(0, '<Parts>');
for (const thing of require('./art.js').things) {
  if (thing.file === path.basename(source, '.js')) ({ pic, piece, body })[thing.kind](thing);
}
say(0, '</Parts>');
fs.writeFileSync(target + '/parts.xml', lines.join('\n') + '\n');
