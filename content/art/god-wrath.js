// The Inkwell's Wrath: all that was ever torn out and crossed out, risen from the well, with nibs for claws.
const { body, S, open, polygon, circle, ellipse, rect, both, turned, moved, mix, INK, DUSK } = require('art')(module);
const C = { ink: '#33264F', inkLit: '#6A55A8', page: '#EFE3D2', pageDark: '#BFAEC0', words: '#8F83A6', strike: '#DE2F4B', steel: '#D5DDEE', glass: '#4A6C9E', eye: '#FF5A5A', crown: 'quills', mask: false };
const far = color => mix(color, DUSK, 0.26);

// A sheet with torn edges. `seed` says how it was torn.
const torn = (x, y, w, h, lean, seed = 1) => {
  const jag = i => Math.sin(i * 12.9898 * seed + seed) * 0.5,
    points = [];
  const edge = (x1, y1, x2, y2, n, deep) => {
    for (let i = 0; i < n; i++) points.push([x1 + ((x2 - x1) * (i + jag(i) * 0.5)) / n, y1 + ((y2 - y1) * (i + jag(i) * 0.5)) / n, i % 2 ? deep : 0]);
  };
  const turns = [[0, 1], [-1, 0], [0, -1], [1, 0]];
  [[-w, -h, w, -h, 3, 5], [w, -h, w, h, 5, 12], [w, h, -w, h, 7, 30], [-w, h, -w, -h, 4, 8]].forEach(([x1, y1, x2, y2, n, deep], side) => {
    const from = points.length;
    edge(x1 / 2, y1 / 2, x2 / 2, y2 / 2, n, deep);
    for (const p of points.slice(from)) {
      p[0] += turns[side][0] * p[2];
      p[1] += turns[side][1] * p[2];
    }
  });
  return turned(polygon(points.map(([px, py]) => `${px + x},${py + y}`).join(' ')), lean, x, y);
};
// ... with its writing, and the strokes that took it back
const sheet = (a, x, y, w, h, lean, seed, { shade = color => color, cross = false } = {}) => {
  const page = torn(x, y, w, h, lean, seed),
    at = points => turned(moved(open(points), x, y), lean, x, y);
  a.solid(page, shade(C.page), { ink: 11, light: [3, 4], shade: [8, 8], dark: shade(C.pageDark) });
  const rows = Math.floor((h - 30) / 24);
  for (let i = 0; i < rows; i++) {
    const ry = -h / 2 + 24 + i * 24,
      long = w * (0.3 + 0.1 * Math.sin(i * 3 + seed));
    a.line(at(`${-w * 0.36},${ry}! ${long},${ry}!`), shade(C.words), 7);
    if (i % 2 === seed % 2) a.line(at(`${-w * 0.4},${ry + 3} ${-w * 0.1},${ry - 4} ${long + 8},${ry + 2}`), shade(C.strike), 7);
  }
  if (cross) for (const s of [1, -1]) a.line(at(`${-w * 0.34},${-h * 0.32 * s}! ${w * 0.34},${h * 0.3 * s}!`), shade(C.strike), 15);
};
const nib = (a, x, y, lean, shade) => {
  const at = shape => turned(moved(shape, x, y), lean, x, y);
  a.solid(at(S('-17,-10! 17,-10! 20,28 0,84! -20,28')), shade(C.steel), { ink: 10, light: [3, 4], shade: [6, 3] });
  a.line(at(open('0,26! 0,70!')), INK, 4);
  a.fill(at(circle(0, 24, 5)), INK);
};
const arm = (name, side, shade) => ({
  name,
  parent: 'Body',
  pivot: [170 * side, -500],
  draw: a => {
    const x = v => v * side;
    for (const [nx, ny, lean] of [[282, -226, -24], [318, -236, -2], [350, -256, 22]]) nib(a, x(nx), ny, -lean * side, shade);
    sheet(a, x(306), -300, 120, 130, x(-14), 3, { shade });
    sheet(a, x(262), -400, 130, 150, x(-30), 4, { shade });
    sheet(a, x(186), -490, 150, 130, x(-52), 6, { shade });
  },
});
const quill = (a, x, y, lean, color) => {
  const at = shape => turned(moved(shape, x, y), lean, x, y),
    feather = at(S('0,0! -8,-70 -40,-120 -34,-200 10,-270! 14,-226! 36,-200 34,-150! 26,-140! 30,-110 12,-60'));
  a.solid(feather, color, { ink: 11, light: [3, 4], shade: [8, 5] });
  a.line(at(open('0,0 0,-110 8,-230')), INK, 5);
};

// What it wears on its head, and what its relatives do
const crowns = {
  quills: a => {
    quill(a, -30, -620, -48, far(C.strike));
    quill(a, 110, -624, 34, far(C.strike));
    quill(a, 34, -640, -8, C.strike);
  },
  plumes: a => {
    for (const [x, y, lean, color] of [[-34, -630, -56, '#2F9A94'], [108, -632, 44, '#2F9A94'], [4, -650, -28, '#E8A838'], [74, -650, 16, '#E8A838'], [38, -660, -6, '#C8407A']]) quill(a, x, y, lean, color);
  },
  crown: a => {
    a.solid(polygon('-84,-650 -116,-800 -44,-746 -24,-846 36,-756 96,-846 116,-746 188,-800 156,-650'), '#F2B944', { light: [6, 7], shade: [12, 9] });
    for (const [x, y] of [[-116, -804], [-24, -850], [96, -850], [188, -804]]) a.solid(circle(x, y, 17), C.strike, { ink: 10, shade: [4, 5] });
    for (const [x, r] of [[-30, 13], [36, 18], [102, 13]]) a.solid(circle(x, -708, r), C.strike, { ink: 8, shade: [4, 4] });
  },
};
// One of the masks has nobody under it.
const mask = a => {
  const face = S('36,-712 130,-690 158,-612 130,-520 36,-462 -58,-520 -88,-612 -58,-690');
  a.solid(face, '#FFFFFF', { light: 0, shade: [12, 12], dark: '#C9BCDC' });
  a.fill(both(face, S('36,-720! 170,-720! 170,-560! 100,-540 36,-600!')), '#E8A838');
  for (const [x, lean] of [[-14, 14], [86, -14]]) a.solid(turned(S(`${x - 34},-596! ${x - 10},-622 ${x + 24},-616 ${x + 36},-590! ${x + 8},-572 ${x - 20},-576`), lean, x, -596), INK, { ink: 8, shade: 0 });
  for (const x of [-8, 84]) a.fill(circle(x, -594, 8), C.eye);
  a.line(open('-22,-532 36,-504 94,-532'), INK, 12);
  a.fill(S('-14,-560! -4,-534 -14,-516 -24,-534'), C.strike);
  a.fill(S('36,-690! 50,-662 36,-636 22,-662'), C.strike);
};

body('god-wrath', [
  {
    name: 'Quills',
    parent: 'Head',
    pivot: [40, -640],
    loose: 0.15,
    draw: a => crowns[C.crown](a),
  },
  {
    name: 'Sheaf',
    parent: 'Body',
    pivot: [0, -460],
    loose: 0.25,
    draw: a => {
      sheet(a, -190, -600, 170, 210, -38, 5, { shade: far });
      sheet(a, 200, -606, 160, 200, 36, 7, { shade: far });
    },
  },
  arm('ArmFar', 1, far),
  {
    name: 'Body',
    parent: 'Well',
    pivot: [0, -120],
    draw: a => {
      const mass = S('-50,-90! -70,-180 -60,-250 -130,-330 -190,-450 -150,-560 0,-600 150,-560 196,-450 140,-330 66,-250 74,-180 56,-90!');
      a.solid(mass, C.ink, { light: [7, 8], bright: C.inkLit, shade: 0 });
      sheet(a, -92, -460, 160, 190, -14, 2);
      sheet(a, 96, -440, 160, 180, 12, 8);
      sheet(a, -34, -300, 120, 130, 9, 3);
      sheet(a, 30, -222, 96, 90, -12, 4);
      sheet(a, 6, -390, 150, 150, -4, 9, { cross: true });
      for (const [x, y, long] of [[-56, -164, 42], [60, -190, 60]]) a.solid(S(`${x - 12},${y}! ${x + 12},${y}! ${x + 11},${y + long} ${x},${y + long + 14} ${x - 11},${y + long}`), C.ink, { ink: 0, shade: 0 });
    },
  },
  {
    name: 'Well',
    parent: null,
    pivot: [0, -10],
    draw: a => {
      const pot = S('-92,-110! 92,-110! 150,-66 146,4! -146,4! -150,-66');
      a.solid(pot, C.glass, { light: [6, 7], bright: '#A8C8EE', shade: [14, 9] });
      a.fill(both(pot, S('-170,-50! -60,-62 40,-44 170,-58! 170,20! -170,20!')), C.ink);
      a.solid(rect(-104, -136, 208, 36, 12), C.glass, { light: [4, 5], bright: '#A8C8EE', shade: [8, 8] });
      a.solid(S('36,-138! 80,-138! 78,-84 66,-54 54,-80 50,-100 38,-112'), C.ink, { ink: 8, light: [3, 3], bright: C.inkLit, shade: 0 });
      a.solid(polygon('-76,-62 -8,-70 -2,-20 -72,-14'), C.page, { ink: 8, shade: [5, 5], dark: C.pageDark });
      a.line(open('-60,-52! -20,-30!'), C.strike, 9);
      a.line(open('-24,-56! -56,-26!'), C.strike, 9);
    },
  },
  {
    name: 'Head',
    parent: 'Body',
    pivot: [20, -560],
    draw: a => {
      if (C.mask) return mask(a);
      const face = torn(34, -588, 226, 226, 4, 11);
      a.solid(face, C.page, { light: [4, 5], shade: [11, 11], dark: C.pageDark });
      for (const y of [-686, -664]) a.line(open(`-46,${y}! 116,${y + 8}!`), C.words, 7);
      a.line(open('-56,-678 40,-682 128,-666'), C.strike, 9);
      for (const [x, r] of [[-10, 33], [82, 30]]) {
        a.fill(S(`${x - r},-626! ${x},-${x < 30 ? 636 : 620} ${x + r},-${x < 30 ? 610 : 630}! ${x + r - 6},-586 ${x},-574 ${x - r + 6},-590`), INK);
        a.fill(ellipse(x + 5, -600, 12, 14), C.eye);
        a.fill(circle(x + 10, -606, 5), '#FFFFFF');
      }
      a.line(open('-60,-650! 30,-612!'), INK, 15);
      a.line(open('132,-642! 48,-612!'), INK, 15);
      a.fill(polygon('-36,-558 -10,-546 6,-558 26,-544 46,-558 64,-544 84,-556 108,-550 92,-520 72,-530 54,-512 34,-528 14,-514 -6,-530 -24,-522'), INK);
    },
  },
  {
    name: 'Lids',
    parent: 'Head',
    blinks: true,
    pivot: [36, -600],
    draw: a => {
      if (C.mask) return;
      for (const [x, r] of [[-10, 36], [82, 33]]) {
        a.fill(ellipse(x, -602, r, 34), C.page);
        a.line(open(`${x - r + 6},-604! ${x},-592 ${x + r - 6},-604!`), INK, 9);
      }
    },
  },
  arm('ArmNear', -1, color => color),
], {
  palette: C,
  portrait: ['Quills', 'Head'],
  skins: {
    masked: { ink: '#2C2A5E', inkLit: '#6A66C0', page: '#D8CCF0', pageDark: '#9A8CC4', glass: '#8A3F7A', crown: 'plumes', mask: true },
    usurper: { ink: '#5A1F3C', inkLit: '#B04A6E', page: '#F4DDB8', pageDark: '#C8A088', strike: '#7A3FC0', glass: '#A8783A', crown: 'crown' },
  },
  motions: {
    idle: { time: 2, loop: true, poses: { 0: { Body: -2, Sheaf: -4 }, 0.5: { Body: 3, Sheaf: 6, Head: -4, Quills: 5, ArmNear: 7, ArmFar: -7 } } },
    run: {
      time: 0.6,
      loop: true,
      poses: { 0: { Body: 10, Sheaf: -4, ArmNear: 10, ArmFar: -2, swell: -0.05 }, 0.5: { Body: 3, Sheaf: 10, Head: -6, Quills: 8, ArmNear: 26, ArmFar: -26, lift: 60, swell: 0.03 } },
    },
    // Its claws cross, as strokes do.
    attack1: {
      time: 0.7,
      poses: { 0: {}, 0.3: { Body: -8, Sheaf: 10, Head: -8, ArmNear: 76, ArmFar: -76 }, 0.52: { Body: 9, Sheaf: -14, Head: 6, ArmNear: -46, ArmFar: 46 }, 1: {} },
    },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.45: { Body: -10, Sheaf: 16, Head: -14, Quills: -10, ArmNear: 138, ArmFar: -138, swell: 0.08 },
        0.64: { Body: 13, Sheaf: -18, Head: 8, Quills: 14, ArmNear: -10, ArmFar: -20, swell: -0.09 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -9, Sheaf: 14, Head: -12, ArmNear: 24, ArmFar: -10 }, 1: {} } },
    stun: { time: 1.3, loop: true, poses: { 0: { Body: 9, Head: 14, Sheaf: -8, ArmNear: -14 }, 0.5: { Body: -9, Head: -12, Sheaf: 8, ArmFar: 14 } } },
    fall: { time: 1, poses: { 0: { Body: -10, Head: -10 }, 0.4: { Body: -14, Sheaf: 20, ArmNear: 60, ArmFar: -60 }, 1: { Body: 66, Head: 14, Quills: 20, Sheaf: -20, ArmNear: -58, ArmFar: -74 } } },
  },
});
