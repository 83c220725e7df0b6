// What a file of content/art begins with. It gets the pen (pen.js), the colours (tokens.js) and four kinds of things:
//   const { pic, body, S, circle, COLOR } = require('art')(module);
// Lengths are canvas units, x right, y down. `draw` gets a Drawing; `pixels` is how many a unit has in the texture.
const path = require('path');
const { ellipse, open, INK } = require('./pen.js');
const things = []; // of all files that have been read: one may take helpers and parts from another

// The part that closes a figure's eyes. Each lid is [x, y, half its width, half its height], and its lashes are placed by
// shares of these. `color` is a function, since skins change it.
const lids = (parent, color, eyes, { wide = 0.8, corner = 0.2, middle = 0.55, ink = 6 } = {}) => ({
  name: 'Lids',
  parent,
  blinks: true,
  pivot: eyes[0].slice(0, 2),
  draw: a => {
    for (const [x, y, rx, ry] of eyes) {
      a.fill(ellipse(x, y, rx, ry), color());
      a.line(open(`${x - rx * wide},${y + ry * corner} ${x},${y + ry * middle} ${x + rx * wide},${y + ry * corner}`), INK, ink);
    }
  },
});

module.exports = ({ filename }) => {
  const add = thing => void things.push({ file: path.basename(filename, '.js'), ...thing });
  return {
    ...require('./pen.js'),
    ...require('./tokens.js'),
    lids,

    // For screens. size: [width, height], with 0,0 at the upper left. stretch: null, or the borders that keep their
    // size when the picture grows, [left, top, right, bottom]. Large ones, such as banners, do with { pixels: 1 }.
    pic: (name, size, stretch, draw, { pixels = 2 } = {}) => add({ kind: 'pic', name, size, stretch, draw, pixels }),

    // For maps and effects, at its size in the field; 0,0 is where it stands. `light` draws what glows, which the map's
    // light does not tint. `frame` is [x, y, width, height]; without one the picture grows with what is drawn.
    piece: (name, draw, { light, frame, pixels = 1.25 } = {}) => add({ kind: 'piece', name, draw, light, frame, pixels }),

    // A figure, twice its size in the field, facing right; 0,0 is the ground between its feet. Its parts, back to front:
    //   { name, parent, pivot: [x, y], draw, loose: how much it trails, blinks: shown only while the eyes are closed }
    // One may have other `forms`, { name: draw }: each is a skin of that one part. A part may also be drawn in some skins only.
    // Each becomes a picture, too: `Head` of `swallow` is `swallow-head`. The parts named in `portrait` together are
    // `swallow-portrait`, and `swallow-portrait-SKIN` in a skin.
    // motions: { idle: { time, loop, poses: { 0.5: { Head: degrees clockwise, lift, swell } } } }. The game plays idle,
    //   run, attack1, hurt, stun and fall, and of bosses attack2, whose blow lands after 0.7 seconds.
    // skins: { cinder: { hair: '#8A3F2E' } }, other values for the `palette` from which the parts take their colours.
    body: (name, parts, { motions = {}, skins = {}, palette = {}, portrait } = {}) => add({ kind: 'body', name, parts, motions, skins, palette, portrait }),

    // Of a body that has been described, to make another one from: { parts, motions }
    bodyCalled: name => things.find(thing => thing.kind === 'body' && thing.name === name),
  };
};
module.exports.things = things;
