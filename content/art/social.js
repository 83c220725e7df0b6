// The bubble over who speaks, and the flags of profiles.
const { pic, S, open, circle, rect, COLOR: c } = require('art')(module);

pic('speech', [72, 72], [30, 30, 30, 30], a => {
  a.fill(rect(0, 0, 72, 72, 26), c.ink);
  a.fill(rect(4, 4, 64, 63, 22), c.paperLit);
});
pic('speech-tail', [40, 28], null, a => {
  a.fill(S('2,2! 38,2! 16,28!'), c.ink);
  a.fill(S('6,0! 34,0! 17,20!'), c.paperLit);
});

const [white, red, blue] = ['#FFF9EC', '#D13838', '#2C4FA8'];
const band = (a, y, height, color) => a.fill(rect(3, 3 + y, 48, height), color);
const flags = {
  KR: a => {
    a.fill(circle(27, 19, 9), blue);
    a.fill(S('18,19! 20,13 27,10 34,13 36,19! 31,16 27,19 23,22'), red);
    for (const [x, y, lean] of [[11, 10, 1], [43, 10, -1], [11, 28, -1], [43, 28, 1]]) {
      a.line(open(`${x - 2 * lean},${y + 3}! ${x + 2 * lean},${y - 3}!`), c.ink, 4);
    }
  },
  US: a => {
    for (let i = 0; i < 4; i++) band(a, i * 9.14, 4.57, red);
    a.fill(rect(3, 3, 22, 18.3), blue);
    for (let i = 0; i < 6; i++) a.fill(circle(8 + (i % 3) * 6, 9 + Math.floor(i / 3) * 6, 1.5), white);
  },
  JP: a => a.fill(circle(27, 19, 9), red),
  FR: a => [[3, blue], [35, red]].forEach(([x, color]) => a.fill(rect(x, 3, 16, 32), color)),
  DE: a => [c.ink, red, c.gold].forEach((color, i) => band(a, i * 10.67, 10.67, color)),
};
for (const [country, draw] of Object.entries(flags)) {
  pic(`country-${country}`, [54, 38], null, a => {
    a.fill(rect(0, 0, 54, 38, 5), c.ink);
    band(a, 0, 32, white);
    draw(a);
  });
}
