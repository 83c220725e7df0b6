// The worlds, each in a tall view of its own, which has the name of its town's "scene-": what lies there stands in the middle, where a folded card still shows it.
const { pic, S, open, polygon, circle, ellipse, rect, mix, times, INK } = require('art')(module);

const W = 480, H = 960, mid = W / 2;
const random = seed => () => (seed = (seed * 16807) % 2147483647) / 2147483647;
const glow = (a, x, y, r, color, op = 0.7) => a.fill(circle(x, y, r), { rad: [x, y, r], stops: [[0, color, op], [1, color, 0]] });
const range = (a, rnd, y, height, step, color, sharp) =>
  a.fill(S(`-60,${H + 20}! ${times(Math.ceil((W + 120) / step) + 1, i => `${i * step - 60},${y - (i % 2 ? 0.6 + rnd() * 0.4 : rnd() * 0.25) * height}${sharp ? '!' : ''}`).join(' ')} ${W + 60},${H + 20}!`), color);
const stars = (a, rnd, count, lowest, color) => times(count, () => a.fill(circle(rnd() * W, rnd() * lowest, 1.2 + rnd() * 2.6), color, { op: 0.35 + rnd() * 0.6 }));

const roof = (x, y, w, h) => S(`${x - w},${y - h * 0.34}! ${x - w * 0.5},${y - h * 0.46} ${x - w * 0.22},${y - h}! ${x + w * 0.22},${y - h}! ${x + w * 0.5},${y - h * 0.46} ${x + w},${y - h * 0.34}! ${x + w * 0.82},${y}! ${x - w * 0.82},${y}!`);
const house = (a, x, y, w, floors, wall, tiles) =>
  times(floors, i => {
    const width = w * (1 - i * 0.2), high = w * 0.5, top = y - (i + 1) * high * 1.25;
    a.solid(rect(x - width * 0.5, top, width, high * 1.25), wall, { ink: 6, shade: [8, 0] });
    glow(a, x, top + high * 0.7, width * 0.7, '#FFC765', 0.5);
    for (const side of [-1, 0, 1]) a.solid(rect(x + side * width * 0.3 - width * 0.1, top + high * 0.5, width * 0.2, high * 0.5, 4), '#FFD98A', { ink: 4, shade: null });
    a.solid(roof(x, top + high * 0.36, width * 0.82, high * 0.62), tiles, { ink: 6, light: [0, 5], shade: [0, 6] });
  });
const gate = (a, x, y, s, color) => {
  for (const side of [-1, 1]) a.solid(rect(x + side * s * 0.36 - s * 0.05, y - s * 0.95, s * 0.1, s * 0.95), color, { ink: 6, shade: [5, 0] });
  a.solid(rect(x - s * 0.48, y - s * 0.74, s * 0.96, s * 0.08), color, { ink: 5, shade: [0, 3] });
  a.solid(S(`${x - s * 0.64},${y - s * 1.08}! ${x},${y - s * 0.98} ${x + s * 0.64},${y - s * 1.08}! ${x + s * 0.56},${y - s * 0.92}! ${x},${y - s * 0.88} ${x - s * 0.56},${y - s * 0.92}!`), mix(color, INK, 0.25), { ink: 6, light: [0, 4] });
};
const lantern = (a, x, y, r) => {
  glow(a, x, y, r * 4.5, '#FFC765', 0.6);
  a.solid(ellipse(x, y, r, r * 1.15), '#FFD27A', { ink: 4, shade: [4, 0] });
  for (const end of [-1, 1]) a.fill(rect(x - r * 0.5, y + end * r * 1.15 - 4, r, 8, 3), '#8E3F38');
};
const cloud = (a, x, y, w, color, op = 1) => {
  a.fill(ellipse(x, y, w, w * 0.2), color, { op });
  for (const [dx, dy, r] of [[-0.45, -0.1, 0.26], [0, -0.18, 0.36], [0.42, -0.08, 0.24]]) a.fill(circle(x + dx * w, y + dy * w, r * w), color, { op });
};
const isle = (a, x, y, w, top) => {
  a.solid(S(`${x - w},${y}! ${x - w * 0.5},${y + w * 0.5} ${x - w * 0.1},${y + w * 0.95}! ${x + w * 0.2},${y + w * 0.6} ${x + w},${y}!`), '#4A4580', { ink: 7, shade: [16, 10] });
  a.solid(ellipse(x, y, w, w * 0.17), top, { ink: 7, light: [0, 5] });
};

const worlds = {
  town(a, rnd) {
    a.fill(rect(0, 0, W, H), { lin: [0, 0, 0, 700], stops: [[0, '#161A44'], [0.6, '#6A4A94'], [1, '#D88AA0']] });
    stars(a, rnd, 40, 380, '#FFF6E0');
    glow(a, 160, 170, 210, '#FFF2BE');
    a.fill(circle(160, 170, 58), '#FFF2BE');
    range(a, rnd, 560, 130, 90, '#5A4688');
    range(a, rnd, 640, 90, 120, '#43386F');
    house(a, mid, 720, 200, 3, '#7A5060', '#4A5AA8');
    range(a, rnd, 790, 30, 150, '#2E2C5C');
    a.fill(S(`${mid - 44},726! ${mid + 44},726! ${mid + 70},820 ${mid + 190},${H}! ${mid - 190},${H}! ${mid - 70},820`), '#8A7AA8');
    times(7, i => a.line(open(`${mid - 54 - i * i * 3.2},${748 + i * 32} ${mid + 54 + i * i * 3.2},${748 + i * 32}`), '#5E5288', 5));
    for (const [x, y, r] of [[124, 800, 19], [356, 800, 19], [70, 880, 27], [410, 880, 27]]) lantern(a, x, y, r);
  },
  oasis(a, rnd) {
    a.fill(rect(0, 0, W, H), { lin: [0, 0, 0, 640], stops: [[0, '#C8503C'], [0.5, '#F59A4A'], [1, '#FFE6A8']] });
    glow(a, 300, 300, 330, '#FFFBE0', 0.9);
    a.fill(circle(300, 300, 104), '#FFF6D0');
    range(a, rnd, 560, 70, 190, '#E8A05A');
    range(a, rnd, 640, 90, 230, '#D0803E');
    gate(a, mid, 690, 230, '#C8452E');
    range(a, rnd, 740, 70, 260, '#B0642E');
    a.solid(ellipse(mid + 10, 850, 190, 52), '#3FA0B0', { ink: 7, light: [0, 6] });
    for (const [x, y, w] of [[190, 842, 60], [300, 862, 80]]) a.line(open(`${x - w / 2},${y} ${x},${y - 4} ${x + w / 2},${y}`), '#BFF0F0', 5);
    for (const [x, y, s] of [[120, 850, 1], [385, 836, -1]]) {
      a.line(open(`${x},${y} ${x + s * 10},${y - 90} ${x + s * 34},${y - 170}`), '#6A3C2A', 17);
      for (const [dx, dy] of [[-84, 22], [-64, -34], [0, -60], [66, -30], [80, 28]]) a.solid(S(`${x + s * 34},${y - 172}! ${x + s * 34 + dx * 0.6},${y - 190 + dy * 0.9} ${x + s * 34 + dx},${y - 160 + dy}! ${x + s * 34 + dx * 0.5},${y - 166 + dy * 0.6}`), '#3F7D4C', { ink: 5, light: [0, 3] });
    }
    range(a, rnd, 950, 40, 200, '#8A4A28');
  },
  clouds(a, rnd) {
    a.fill(rect(0, 0, W, H), { lin: [0, 0, 0, 900], stops: [[0, '#3E6AC8'], [0.6, '#A8D0F8'], [1, '#F4FAFF']] });
    glow(a, 130, 120, 240, '#FFFFFF', 0.8);
    for (const [x, y, w, op] of [[90, 260, 90, 0.5], [400, 190, 110, 0.6], [60, 500, 120, 0.7]]) cloud(a, x, y, w, '#FFFFFF', op);
    isle(a, 392, 420, 62, '#6CB888');
    house(a, 392, 414, 62, 1, '#D8C8E0', '#5A64B8');
    isle(a, mid - 8, 640, 168, '#5FAF80');
    gate(a, mid - 8, 636, 220, '#E0503C');
    for (const side of [-1, 1]) a.fill(circle(mid - 8 + side * 124, 622, 26), '#F2A6B4');
    for (const [x, y, w, color] of [[70, 800, 150, '#DCEBFF'], [420, 780, 150, '#E8F2FF'], [230, 870, 210, '#FFFFFF'], [20, 930, 180, '#FFFFFF'], [470, 940, 190, '#FFFFFF']]) cloud(a, x, y, w, color);
  },
  sky(a, rnd) {
    a.fill(rect(0, 0, W, H), { lin: [0, 0, 0, H], stops: [[0, '#090B26'], [0.55, '#2A1C62'], [1, '#8A3C8C']] });
    for (const [x, color] of [[120, '#35D0C4'], [260, '#7FA8FF'], [380, '#B98CF6']]) a.line(open(`${x},60 ${x + 60},220 ${x - 20},380 ${x + 40},520`), color, 70, { op: 0.13 });
    stars(a, rnd, 130, 900, '#FFFFFF');
    for (const [r, w] of [[176, 7], [146, 3]]) a.line(circle(mid, 380, r), '#F2C86A', w);
    const at = i => [mid + 161 * Math.sin((i * Math.PI) / 4), 380 + 161 * Math.cos((i * Math.PI) / 4)];
    times(8, i => (glow(a, ...at(i), 34, '#FFE9A8', 0.9), a.fill(circle(...at(i), 9), '#FFF6D0')));
    glow(a, mid, 380, 150, '#C8B0FF', 0.8);
    a.solid(polygon(times(8, i => { const r = i % 2 ? 26 : 92; return `${mid + r * Math.sin((i * Math.PI) / 4)},${380 - r * Math.cos((i * Math.PI) / 4)}`; }).join(' ')), '#FFF2BE', { ink: 6, shade: [6, 6] });
    isle(a, mid, 740, 150, '#6A58B8');
    gate(a, mid, 736, 190, '#8A6AE0');
    times(5, i => a.fill(ellipse(mid + (i % 2 ? 40 : -36), 800 + i * 34, 44 - i * 3, 9), '#B9A8F0', { op: 0.7 - i * 0.1 }));
  },
};
for (const [name, paint] of Object.entries(worlds)) {
  pic('world-' + name, [W, H], null, a => paint(a, random(name.length * 977 + 5)), { pixels: 0.75 });
}
