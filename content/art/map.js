// Pieces of maps, at their size in the field. 0,0 is where a piece stands, y down.
// Colours are those of the day: the map's light is multiplied in. What glows goes into the picture called light.
const { piece, S, open, circle, ellipse, rect, moved, unite, cut, both, turned, mix } = require('art')(module);
let seed = 7;
const rnd = () => {
  seed = (seed * 16807) % 2147483647;
  return (seed - 1) / 2147483646;
};
const W = {
  roof: '#7684BE',
  roofDark: '#56619C',
  roofLit: '#A4B0E0',
  plaster: '#EBDCBE',
  beam: '#8A5648',
  beamDark: '#633B3C',
  stone: '#A7A5B4',
  stoneDark: '#7F7C96',
  leaf: '#6E9E78',
  leafDark: '#4B7A68',
  leafLit: '#A2C98E',
  pink: '#F2A6B4',
  pinkLit: '#FFD3D4',
  pinkDark: '#CF7394',
  red: '#DB4429',
  cream: '#F7E9CB',
  gold: '#F2B944',
};

// a roof seen from the front: eaves at y0 (half width e), ridge at y1 (half width r)
function roof(a, y0, y1, e, r, c = W.roof) {
  const h = y0 - y1;
  const eaves = S(`${-e},${y0 - 10}! ${-e + 12},${y0 + 12}! ${-e * 0.5},${y0 + 20} 0,${y0 + 22} ${e * 0.5},${y0 + 20} ${e - 12},${y0 + 12}! ${e},${y0 - 10}!`);
  const top = S(
    `${-e},${y0 - 10}! ${-(e + r) / 2 - 4},${y0 - h * 0.42} ${-r},${y1}! ${r},${y1}! ${(e + r) / 2 + 4},${y0 - h * 0.42} ${e},${y0 - 10}! ${e * 0.5},${y0 + 2} 0,${y0 + 4} ${-e * 0.5},${y0 + 2}`,
  );
  a.under(unite(top, eaves), 9);
  a.fill(top, {
    lin: [0, y1, 0, y0],
    stops: [
      [0, mix(c, '#2B2E66', 0.38)],
      [1, c],
    ],
  });
  const n = Math.max(5, Math.round(e / 26));
  for (let i = -n + 1; i < n; i++) {
    const t = i / n,
      xb = e * t * 0.98,
      xt = r * t,
      xm = (xb + xt) / 2 - Math.sign(t) * Math.abs(t) * 6;
    a.line(open(`${xt},${y1 + 10} ${xm},${y0 - h * 0.42} ${xb},${y0}`), mix(c, '#2B2E66', 0.5), 4);
    a.line(open(`${xt + 4},${y1 + 12} ${xm + 5},${y0 - h * 0.42} ${xb + 6},${y0}`), mix(c, '#D6DEFF', 0.35), 2.5, { op: 0.7 });
  }
  a.fill(eaves, mix(c, '#2B2E66', 0.45));
  for (let i = -n; i <= n; i++) {
    const x = ((e - 14) * i) / n,
      y = y0 + 9 - Math.abs(i / n) ** 3 * 14 + 2;
    a.fill(circle(x, y, 7.5), mix(c, '#D6DEFF', 0.3));
    a.fill(circle(x, y, 3.5), mix(c, '#2B2E66', 0.4));
  }
  a.solid(
    S(`${-r - 20},${y1 - 20}! ${-r},${y1 - 12} ${r},${y1 - 12} ${r + 20},${y1 - 20}! ${r + 12},${y1 + 10}! ${-r - 12},${y1 + 10}!`),
    mix(c, '#2B2E66', 0.25),
    { ink: 8, light: [0, 4], shade: 0 },
  );
}
const lattice = (a, x, y, w, h, nx, ny, c) => {
  for (let i = 1; i < nx; i++) a.line(open(`${x + (w * i) / nx},${y}! ${x + (w * i) / nx},${y + h}!`), c, 4);
  for (let i = 1; i < ny; i++) a.line(open(`${x},${y + (h * i) / ny}! ${x + w},${y + (h * i) / ny}!`), c, 4);
};
const glow = (x, y, w, h) => ({
  lin: [x, y, x, y + h],
  stops: [
    [0, '#FFF0B8'],
    [0.55, '#FFCB6B'],
    [1, '#F58F42'],
  ],
});
function lamp(a, x, y, s = 1, c = '#FFC765') {
  // a small hanging paper lantern, top middle at x,y
  const p = S(
    `${x - 17 * s},${y + 8 * s}! ${x + 17 * s},${y + 8 * s}! ${x + 28 * s},${y + 32 * s} ${x + 17 * s},${y + 56 * s}! ${x - 17 * s},${y + 56 * s}! ${x - 28 * s},${y + 32 * s}`,
  );
  a.line(open(`${x},${y - 8 * s}! ${x},${y + 4 * s}!`), '#1E1729', 4);
  a.under(p, 7);
  a.fill(p, {
    rad: [x, y + 34 * s, 32 * s],
    stops: [
      [0, '#FFF7D6'],
      [0.5, c],
      [1, mix(c, '#D8402A', 0.55)],
    ],
  });
  for (const k of [22, 34, 46]) a.line(open(`${x - 25 * s},${y + k * s} ${x},${y + (k + 3) * s} ${x + 25 * s},${y + k * s}`), mix(c, '#A02A20', 0.55), 2.5);
  a.solid(rect(x - 18 * s, y + 2 * s, 36 * s, 8 * s, 3), '#5B3A56', { ink: 5, shade: 0 });
  a.solid(rect(x - 16 * s, y + 54 * s, 32 * s, 7 * s, 3), '#5B3A56', { ink: 5, shade: 0 });
  a.line(open(`${x},${y + 62 * s}! ${x},${y + 76 * s}!`), W.red, 5);
}

piece(
  'house-tea',
  a => {
    a.solid(rect(-244, -34, 488, 34, 6), W.stone, { ink: 8, light: [0, 5], shade: [0, 9] });
    for (const x of [-170, -84, 84, 170]) a.line(open(`${x},-26! ${x + 4},-8!`), W.stoneDark, 4);
    a.solid(rect(-222, -216, 444, 184), W.plaster, { ink: 8, shade: [0, 0] });
    a.fill(rect(-222, -216, 444, 40), '#8B7896', { op: 0.55 }); // shade of the eaves
    a.fill(rect(-222, -92, 444, 60), W.beam);
    for (let x = -200; x < 222; x += 28) a.line(open(`${x},-90! ${x},-34!`), W.beamDark, 4);
    for (const x of [-190, 98]) {
      a.solid(rect(x, -182, 92, 84), '#D9C39A', { ink: 7, shade: 0 });
      lattice(a, x, -182, 92, 84, 4, 3, W.beamDark);
    }
    a.solid(rect(-70, -190, 140, 156), '#4A2F44', { ink: 8, shade: 0 });
    for (const x of [-222, -86, 72, 208]) a.solid(rect(x, -216, 14, 184), W.beam, { ink: 5, shade: [5, 0] });
    a.solid(rect(-92, -46, 184, 20, 4), mix(W.beam, '#FFE2B0', 0.25), { ink: 7, light: [0, 4] });
    a.solid(rect(-74, -28, 148, 18, 4), W.stone, { ink: 7, light: [0, 4] });
    roof(a, -208, -330, 300, 196);
    a.solid(rect(-128, -408, 256, 70), W.plaster, { ink: 8, shade: 0 });
    a.fill(rect(-128, -408, 256, 22), '#8B7896', { op: 0.55 });
    a.solid(rect(-108, -386, 216, 40), '#D9C39A', { ink: 6, shade: 0 });
    lattice(a, -108, -386, 216, 40, 9, 2, W.beamDark);
    for (const x of [-128, 116]) a.solid(rect(x, -408, 12, 70), W.beam, { ink: 5, shade: [4, 0] });
    roof(a, -400, -492, 196, 104);
    // curtain over the door
    for (let i = 0; i < 4; i++) {
      const x = -68 + i * 34;
      a.solid(S(`${x + 1},-196! ${x + 33},-196! ${x + 34},-146! ${x + 17},-138 ${x},-146!`), W.red, { ink: 5, shade: [4, 0] });
    }
    a.line(circle(0, -168, 15), W.cream, 6);
  },
  {
    light: a => {
      for (const x of [-190, 98]) {
        a.fill(rect(x, -182, 92, 84), glow(x, -182, 92, 84));
        lattice(a, x, -182, 92, 84, 4, 3, '#A2542F');
      }
      a.fill(S('-66,-140! 66,-140! 66,-48! -66,-48!'), {
        lin: [0, -150, 0, -40],
        stops: [
          [0, '#E8743A'],
          [0.5, '#FFC765'],
          [1, '#FFEFB4'],
        ],
      });
      a.fill(S('-20,-48! -20,-84 -8,-92 -12,-104 0,-114 12,-104 8,-92 20,-84 20,-48!'), '#9A4630'); // somebody is in
      for (let i = 0; i < 4; i++) {
        const x = -68 + i * 34;
        a.solid(S(`${x + 1},-196! ${x + 33},-196! ${x + 34},-146! ${x + 17},-138 ${x},-146!`), '#D0402C', { ink: 5, shade: [4, 0] });
      }
      a.line(circle(0, -168, 15), W.cream, 6);
      a.fill(rect(-108, -386, 216, 40), glow(0, -386, 216, 40));
      lattice(a, -108, -386, 216, 40, 9, 2, '#A2542F');
      for (const x of [-262, 262]) lamp(a, x, -190, 0.9, '#FFB057');
      for (const x of [-170, 170]) lamp(a, x, -380, 0.62, '#FFC765');
    },
  },
);

piece(
  'house-store',
  a => {
    a.solid(rect(-170, -24, 340, 24, 6), W.stone, { ink: 8, light: [0, 5], shade: [0, 8] });
    a.solid(rect(-152, -190, 304, 168), '#C9A27C', { ink: 8, shade: 0 });
    for (let y = -166; y < -30; y += 24) a.line(open(`-150,${y}! 150,${y}!`), '#A67B5E', 4);
    a.fill(rect(-152, -190, 304, 34), '#7B5F7E', { op: 0.6 });
    a.solid(circle(-84, -108, 38), '#D9C39A', { ink: 9, shade: 0 });
    a.line(open('-84,-144! -84,-72!'), W.beamDark, 5);
    a.line(open('-120,-108! -48,-108!'), W.beamDark, 5);
    a.solid(rect(2, -156, 108, 132), '#4A2F44', { ink: 8, shade: 0 });
    for (const x of [-152, 138]) a.solid(rect(x, -190, 14, 168), W.beam, { ink: 5, shade: [5, 0] });
    roof(a, -182, -300, 216, 120, '#9A7FA8');
    for (let i = 0; i < 3; i++) {
      const x = 4 + i * 35;
      a.solid(S(`${x},-162! ${x + 34},-162! ${x + 35},-112! ${x + 17},-105 ${x},-112!`), '#3F8E86', { ink: 5, shade: [4, 0] });
    }
  },
  {
    light: a => {
      a.fill(circle(-84, -108, 36), {
        rad: [-84, -108, 40],
        stops: [
          [0, '#FFF0B8'],
          [1, '#F9A650'],
        ],
      });
      a.line(open('-84,-144! -84,-72!'), '#A2542F', 5);
      a.line(open('-120,-108! -48,-108!'), '#A2542F', 5);
      a.fill(rect(4, -106, 104, 80), {
        lin: [0, -110, 0, -26],
        stops: [
          [0, '#E8743A'],
          [1, '#FFE4A0'],
        ],
      });
      for (let i = 0; i < 3; i++) {
        const x = 4 + i * 35;
        a.solid(S(`${x},-162! ${x + 34},-162! ${x + 35},-112! ${x + 17},-105 ${x},-112!`), '#3F8E86', { ink: 5, shade: [4, 0] });
      }
      lamp(a, -184, -170, 0.85, '#FFC765');
    },
  },
);

piece(
  'stall',
  a => {
    for (const x of [-112, 102]) a.solid(rect(x, -170, 11, 168), W.beam, { ink: 6, shade: [4, 0] });
    a.solid(rect(-122, -78, 244, 74, 6), '#A66B4C', { ink: 8, light: [0, 5], shade: [0, 10] });
    for (let x = -92; x < 120; x += 34) a.line(open(`${x},-60! ${x},-10!`), '#7E4A3C', 4);
    a.solid(rect(-130, -90, 260, 18, 5), '#D39A64', { ink: 7, light: [0, 4] });
    for (const [x, c] of [
      [-96, '#5B6FC0'],
      [-58, '#DB4429'],
      [-20, '#5B6FC0'],
    ]) {
      a.solid(S(`${x - 14},-116! ${x + 14},-116! ${x + 16},-98 ${x + 10},-88! ${x - 10},-88! ${x - 16},-98`), c, { ink: 6, shade: [4, 4], light: [2, 3] });
    }
    for (const [x, y] of [
      [34, -98],
      [58, -98],
      [82, -98],
      [46, -116],
      [70, -116],
      [58, -133],
    ])
      a.solid(circle(x, y, 12), '#F6E3C0', { ink: 6, shade: [4, 4], dark: '#E0A98A' });
    const n = 7,
      w = 300 / n;
    for (let i = 0; i < n; i++) {
      const x = -150 + i * w,
        t = -118 + (i * 236) / n;
      a.solid(S(`${t},-226! ${t + 236 / n},-226! ${x + w},-168! ${x + w / 2},-150 ${x},-168!`), i % 2 ? W.cream : W.red, { ink: 6, shade: [0, 7] });
    }
  },
  {
    light: a => {
      lamp(a, -128, -160, 0.8, '#FFB057');
      lamp(a, 128, -160, 0.8, '#FFB057');
    },
  },
);

const pad = (a, pts, c, dark, lit) => {
  const p = S(pts);
  a.under(p, 8);
  a.fill(p, c);
  a.fill(cut(p, moved(p, -8, -16)), dark);
  a.fill(cut(p, moved(p, 6, 10)), lit);
  return p;
};
piece('tree-pine', a => {
  a.solid(S('-26,0! -14,-50 -26,-100 -10,-160 -4,-210! 22,-210! 20,-150 34,-96 20,-50 40,0! 6,-8'), '#8A5A52', { ink: 8, shade: [8, 0], light: [4, 0] });
  a.solid(S('14,-130! 60,-150 92,-178! 96,-164! 66,-130 20,-104!'), '#8A5A52', { ink: 7, shade: [0, 5] });
  pad(a, '-168,-176 -150,-206 -112,-206 -86,-230 -44,-222 -10,-228 26,-200 30,-172 -10,-158 -70,-162 -130,-154', W.leafDark, '#3C6660', '#7FAE82');
  pad(a, '30,-176 54,-208 92,-206 120,-222 152,-200 172,-176 150,-154 96,-160 52,-152', W.leafDark, '#3C6660', '#7FAE82');
  const p = pad(a, '-110,-256 -96,-292 -56,-300 -30,-334 20,-336 50,-310 92,-304 116,-270 104,-238 50,-236 0,-244 -60,-234', W.leaf, W.leafDark, W.leafLit);
  for (const [x, y] of [
    [-60, -270],
    [-10, -300],
    [40, -278],
    [76, -262],
    [-20, -262],
  ])
    a.line(open(`${x - 16},${y + 8} ${x},${y} ${x + 16},${y + 8}`), W.leafDark, 5);
  for (const [x, y] of [
    [-120, -184],
    [-70, -194],
    [-30, -184],
    [90, -184],
    [130, -178],
  ])
    a.line(open(`${x - 14},${y + 7} ${x},${y} ${x + 14},${y + 7}`), '#345A56', 5);
});

piece('tree-blossom', a => {
  a.solid(
    S('-30,0! -12,-44 -16,-96 -44,-150 -70,-180! -50,-190! -10,-150 8,-170 10,-216! 32,-212! 30,-160 70,-190! 84,-176! 40,-130 24,-80 22,-40 44,0! 6,-8'),
    '#7C5566',
    { ink: 8, shade: [8, 0], light: [4, 0] },
  );
  const b = unite(
    circle(-96, -200, 62),
    circle(-40, -262, 74),
    circle(48, -268, 76),
    circle(108, -206, 62),
    circle(10, -196, 60),
    circle(-140, -170, 30),
    circle(148, -170, 32),
  );
  a.under(b, 8);
  a.fill(b, W.pink);
  a.fill(cut(b, moved(b, -10, -20)), W.pinkDark);
  const lit = unite(circle(-106, -216, 38), circle(-48, -284, 46), circle(46, -290, 46), circle(108, -222, 34), circle(4, -214, 30));
  a.fill(lit, '#F9BEC4');
  const hi = unite(circle(-58, -300, 22), circle(36, -306, 24), circle(-112, -228, 17), circle(104, -232, 15));
  a.fill(hi, W.pinkLit);
  seed = 11;
  for (let i = 0; i < 26; i++) {
    const t = rnd() * 6.28,
      r = Math.sqrt(rnd()),
      x = 4 + Math.cos(t) * r * 140,
      y = -226 + Math.sin(t) * r * 84;
    if (b.contains([x, y])) a.fill(circle(x, y, 4 + rnd() * 4), rnd() > 0.5 ? W.pinkDark : '#FFE9E4');
  }
});

piece(
  'lantern-post',
  a => {
    a.solid(rect(-26, -12, 52, 14, 5), W.stone, { ink: 7, light: [0, 4], shade: 0 });
    a.solid(rect(-7, -208, 14, 200), W.beam, { ink: 7, shade: [5, 0] });
    a.solid(S('-16,-208! 60,-208! 72,-216! 70,-196! -16,-194!'), W.beam, { ink: 7, shade: [0, 5] });
  },
  { light: a => lamp(a, 46, -188, 1.12, '#FFC765') },
);

piece(
  'lantern-stone',
  a => {
    a.solid(S('-46,0! 46,0! 36,-22! -36,-22!'), W.stone, { ink: 7, shade: [6, 4], light: [2, 4] });
    a.solid(S('-15,-22! 15,-22! 12,-74! -12,-74!'), W.stone, { ink: 7, shade: [7, 0] });
    a.solid(S('-38,-88! 38,-88! 26,-72! -26,-72!'), W.stone, { ink: 7, shade: [6, 4], light: [2, 3] });
    a.solid(rect(-25, -128, 50, 40), '#8C8AA0', { ink: 7, shade: [6, 0] });
    a.fill(rect(-14, -122, 28, 30, 4), '#3B3350');
    a.solid(S('-58,-128! -30,-140 -14,-160 0,-176 14,-160 30,-140 58,-128! 30,-122 -30,-122'), W.stone, { ink: 8, shade: [8, 6], light: [3, 5] });
    a.solid(circle(0, -180, 8), W.stone, { ink: 6, shade: 0 });
    a.fill(S('-50,-132 -30,-141 -18,-152 -20,-138 -34,-130'), W.leaf);
  },
  {
    light: a =>
      a.fill(rect(-14, -122, 28, 30, 4), {
        rad: [0, -104, 22],
        stops: [
          [0, '#FFF6CF'],
          [0.6, '#FFC35C'],
          [1, '#EE7F3A'],
        ],
      }),
  },
);

piece(
  'lantern-string',
  a => {
    a.line(open('-330,-30 -170,24 0,40 170,24 330,-30'), '#1E1729', 6);
  },
  {
    light: a => {
      for (const [x, y, s, c] of [
        [-264, 2, 0.8, '#FFB057'],
        [-178, 28, 0.95, '#F2795A'],
        [-90, 42, 0.8, '#FFC765'],
        [0, 46, 1.05, '#FFB057'],
        [90, 42, 0.8, '#F2795A'],
        [178, 28, 0.95, '#FFC765'],
        [264, 2, 0.8, '#FFB057'],
      ])
        lamp(a, x, y, s, c);
    },
  },
);

piece(
  'fence',
  a => {
    // repeats every 192 units
    for (const x of [0, 96])
      a.solid(S(`${x + 6},-66! ${x + 20},-74 ${x + 34},-66! ${x + 34},0! ${x + 6},0!`), W.beam, { ink: 7, shade: [6, 0], light: [3, 3] });
    for (const y of [-52, -24]) a.solid(rect(-2, y, 196, 12), mix(W.beam, '#FFE2B0', 0.2), { ink: 0, shade: [0, 5] });
    for (const y of [-52, -40, -24, -12]) a.line(open(`-2,${y}! 194,${y}!`), '#1E1729', 4, { cap: 'butt' });
    for (const x of [0, 96]) a.line(open(`${x + 12},-47! ${x + 28},-41!`), W.cream, 6);
  },
  { frame: [0, -80, 192, 84] },
);

piece('stones', a => {
  a.solid(S('-70,-6 -66,-44 -34,-62 2,-50 12,-10 -20,2 -56,2'), W.stone, { ink: 7, shade: [12, 8], light: [4, 6], dark: W.stoneDark });
  a.solid(S('-4,0 0,-26 28,-38 58,-28 66,-4 34,6'), '#B7B4C2', { ink: 7, shade: [9, 7], light: [3, 5], dark: W.stoneDark });
  a.solid(S('-84,4 -82,-12 -64,-18 -48,-8 -52,6'), '#9C99AE', { ink: 6, shade: [5, 5] });
  a.fill(S('-58,-42 -34,-58 -14,-52 -22,-42 -40,-40 -50,-32'), W.leaf);
});

piece('bush', a => {
  pad(a, '-96,-4 -100,-34 -72,-52 -50,-84 -12,-80 14,-98 50,-82 66,-52 94,-38 92,-4 40,4 -40,4', W.leaf, W.leafDark, W.leafLit);
  for (const [x, y] of [
    [-56, -40],
    [-14, -56],
    [34, -58],
    [62, -30],
    [4, -28],
  ])
    a.line(open(`${x - 10},${y + 6} ${x},${y} ${x + 10},${y + 6}`), W.leafDark, 5);
  for (const [x, y] of [
    [-36, -62],
    [26, -76],
    [-70, -24],
    [44, -38],
    [2, -44],
  ]) {
    a.fill(circle(x, y, 7), '#F7E9CB');
    a.fill(circle(x, y, 3), W.gold);
  }
});

piece('reeds', a => {
  // tall plume grass of the fields
  const plume = (x, h, lean, c, d) => {
    a.line(open(`${x},0 ${x + lean * 0.3},${-h * 0.5} ${x + lean},${-h}`), '#7A6A4E', 5);
    const tx = x + lean;
    a.solid(
      S(`${tx - 2},${-h + 34}! ${tx - 14},${-h + 4} ${tx - 6},${-h - 34} ${tx + 16 + lean * 0.3},${-h - 62}! ${tx + 18},${-h - 24} ${tx + 14},${-h + 8}`),
      c,
      { ink: 6, shade: [5, 4], dark: d },
    );
  };
  plume(-44, 118, -26, '#E8CFA0', '#C69A72');
  plume(36, 128, 30, '#E8CFA0', '#C69A72');
  plume(-8, 158, -6, '#F6E4BC', '#D3AA7C');
  for (const [x, l, h] of [
    [-50, -40, 62],
    [-30, -10, 84],
    [0, 18, 92],
    [24, 40, 70],
    [44, 66, 48],
    [-14, -34, 54],
  ])
    a.solid(S(`${x - 7},2! ${x + l * 0.4 - 5},${-h * 0.6} ${x + l},${-h}! ${x + l * 0.5 + 6},${-h * 0.5} ${x + 8},2!`), '#8FA06A', {
      ink: 5,
      shade: [4, 0],
      dark: '#667B58',
    });
});

piece('bridge', a => {
  // crosses a canal from top to bottom
  a.solid(S('-104,-150! 104,-150! 112,0! -112,0!'), '#B9774E', { ink: 8, shade: 0 });
  for (let y = -132; y < 0; y += 19) {
    a.line(open(`-106,${y}! 106,${y}!`), '#7E4A3C', 4);
    a.line(open(`-104,${y + 4}! 104,${y + 4}!`), '#D89A68', 2.5);
  }
  for (const s of [-1, 1]) {
    a.solid(S(`${s * 94},-196! ${s * 112},-196! ${s * 124},-34! ${s * 104},-34!`), W.red, { ink: 7, shade: [s > 0 ? 6 : 0, 0], light: [3, 3] });
    for (const [x, y] of [
      [104, -150],
      [118, 4],
    ]) {
      a.solid(rect(s * x - 13, y - 66, 26, 68, 5), W.red, { ink: 7, shade: [7, 0], light: [3, 3] });
      a.solid(S(`${s * x - 14},${y - 66}! ${s * x - 12},${y - 82} ${s * x},${y - 96} ${s * x + 12},${y - 82} ${s * x + 14},${y - 66}!`), W.gold, {
        ink: 6,
        shade: [5, 4],
      });
    }
  }
});

piece(
  'gate',
  a => {
    // over a road: its pillars leave 270 free between them
    for (const x of [-150, 150]) {
      a.solid(rect(x - 24, -18, 48, 20, 5), W.stone, { ink: 7, light: [0, 4], shade: [5, 4] });
      a.solid(S(`${x - 15},-310! ${x + 15},-310! ${x + 17},-14! ${x - 17},-14!`), W.red, { ink: 8, shade: [8, 0], light: [4, 0] });
      a.fill(rect(x - 17, -52, 34, 34), '#3B2A44');
    }
    a.solid(rect(-176, -262, 352, 24, 4), W.red, { ink: 8, shade: [0, 7], light: [0, 4] });
    a.solid(rect(-16, -300, 32, 42), W.red, { ink: 6, shade: [5, 0] });
    a.solid(S('-216,-352! -120,-336 0,-332 120,-336 216,-352! 204,-316! 110,-306 0,-303 -110,-306 -204,-316!'), W.red, { ink: 8, shade: [0, 9] });
    a.solid(S('-232,-378! -120,-358 0,-353 120,-358 232,-378! 220,-346! 120,-332 0,-328 -120,-332 -220,-346!'), W.roof, { ink: 8, shade: [0, 9], light: [0, 5] });
  },
  {
    light: a => {
      for (const x of [-92, 92]) lamp(a, x, -232, 0.9, '#FFB057');
    },
  },
);

piece(
  'shrine',
  a => {
    // a small one at the wayside, for whoever finds it
    a.solid(S('-62,0! 62,0! 52,-26! -52,-26!'), W.stone, { ink: 7, shade: [7, 5], light: [2, 4] });
    a.solid(rect(-36, -98, 72, 74), W.beam, { ink: 7, shade: [7, 0] });
    a.fill(rect(-22, -82, 44, 54, 4), '#3B2A44');
    a.solid(S('-72,-94! -40,-104 -16,-126 0,-146 16,-126 40,-104 72,-94! 40,-84 -40,-84'), W.roof, { ink: 8, shade: [8, 6], light: [3, 5] });
    a.solid(S('-30,-84! -10,-78 10,-78 30,-84! 30,-76 10,-69 -10,-69 -30,-76'), W.cream, { ink: 5, shade: 0 });
    for (const x of [-44, 44]) a.solid(S(`${x - 7},-26! ${x - 9},-42 ${x - 4},-52! ${x + 4},-52! ${x + 9},-42 ${x + 7},-26!`), '#DCE6F2', { ink: 5, shade: [3, 3] });
  },
  {
    light: a => {
      a.fill(rect(-22, -70, 44, 42, 4), {
        rad: [0, -44, 30],
        stops: [
          [0, '#FFF6CF'],
          [0.6, '#FFC35C'],
          [1, '#EE7F3A'],
        ],
      });
      a.fill(S('-9,-28! -7,-44 0,-52 7,-44 9,-28!'), '#9A4630');
    },
  },
);

piece(
  'boat',
  a => {
    a.solid(S('-150,-34! -120,-14 -60,-4 50,-4 112,-16 150,-48! 134,8 90,26 -84,26 -132,6'), '#A66B4C', { ink: 8, shade: [6, 9], light: [0, 4] });
    a.fill(S('-128,-22! -60,-6 50,-6 124,-26! 90,6 -84,6'), '#5B3A44');
    for (const x of [-56, 30]) a.solid(rect(x, -10, 22, 20, 3), '#D39A64', { ink: 5, shade: [0, 5] });
    a.solid(rect(112, -118, 9, 92), W.beam, { ink: 6, shade: [3, 0] });
    a.solid(S('84,-122! 121,-122! 121,-113! 84,-113!'), W.beam, { ink: 6, shade: 0 });
  },
  { light: a => lamp(a, 92, -110, 0.8, '#FFC765') },
);

piece('pier', a => {
  // leads down into the water
  for (const x of [-62, 62]) for (const y of [-130, -62, 8]) a.solid(rect(x - 9, y - 34, 18, 52, 4), W.beamDark, { ink: 6, shade: [5, 0] });
  a.solid(rect(-58, -178, 116, 178, 3), '#B9774E', { ink: 8, shade: 0 });
  for (let y = -158; y < 0; y += 20) {
    a.line(open(`-57,${y}! 57,${y}!`), '#7E4A3C', 4);
    a.line(open(`-55,${y + 4}! 55,${y + 4}!`), '#D89A68', 2.5);
  }
});

piece('signpost', a => {
  a.solid(rect(-6, -118, 12, 118, 3), W.beam, { ink: 7, shade: [4, 0] });
  a.solid(S('-44,-112! 36,-112! 58,-94! 36,-76! -44,-76!'), '#D39A64', { ink: 7, shade: [4, 6], light: [2, 4] });
  a.solid(S('34,-68! -30,-68! -48,-54! -30,-40! 34,-40!'), '#C08A5C', { ink: 7, shade: [4, 5], light: [2, 3] });
  a.line(open('-28,-94! 26,-94!'), W.beamDark, 5);
  a.line(open('-22,-54! 20,-54!'), W.beamDark, 4);
});

piece('pole', a => {
  // holds up what hangs over the heads: 286 high
  a.solid(rect(-18, -10, 36, 12, 4), W.stone, { ink: 7, shade: 0 });
  a.solid(rect(-6, -286, 12, 280, 3), W.beam, { ink: 7, shade: [4, 0] });
  a.solid(circle(0, -290, 9), W.gold, { ink: 6, shade: [3, 3] });
});

piece('letters', a => {
  // on a line between two trees: those that never arrived
  a.line(open('-260,-26 -130,16 0,28 130,16 260,-26'), '#1E1729', 5);
  const sheet = (x, y, turn, c) => {
    a.solid(turned(S(`${x - 22},${y}! ${x + 22},${y}! ${x + 22},${y + 32}! ${x - 22},${y + 32}!`), turn, x, y), c, { ink: 6, shade: [3, 4] });
    a.line(turned(open(`${x - 20},${y + 3}! ${x},${y + 18}! ${x + 20},${y + 3}!`), turn, x, y), '#BFA376', 3);
    a.fill(turned(circle(x, y + 18, 6), turn, x, y), W.red);
  };
  sheet(-206, -8, 9, '#F4E6C8');
  sheet(-138, 13, -6, '#FFF6E0');
  sheet(-62, 24, 5, '#F9D9D2');
  sheet(12, 28, -4, '#FFF6E0');
  sheet(84, 22, 8, '#F4E6C8');
  sheet(150, 9, -9, '#DCE6F2');
  sheet(214, -10, -4, '#FFF6E0');
});

/* ground: no outline, few tones; white pictures take the map's colour */
function dab(w, h, n, s0) {
  // one broad brush mark: strokes beside each other with ragged ends
  seed = s0;
  let p = null;
  for (let i = 0; i < n; i++) {
    const y = -h / 2 + ((i + 0.5) * h) / n,
      k = Math.max(0.05, 1 - Math.abs(((i + 0.5) / n) * 2 - 1) ** 2.6) ** 0.5,
      l = (-w / 2) * k * (0.86 + rnd() * 0.2),
      r = (w / 2) * k * (0.86 + rnd() * 0.2),
      t = (h / n) * (0.7 + rnd() * 0.25);
    const st = S(
      `${l},${y}! ${l + 26},${y - t} 0,${y - t * (1 + rnd() * 0.3)} ${r - 30},${y - t * 0.9} ${r},${y + (rnd() - 0.5) * 10}! ${r - 40},${y + t} 0,${y + t} ${l + 40},${y + t * 0.8}`,
    );
    p = p ? p.unite(st, { insert: false }) : st;
  }
  return p;
}
piece('ground-dab-a', a => a.fill(dab(640, 300, 15, 3), '#FFFFFF'));
piece('ground-dab-b', a => a.fill(dab(360, 120, 7, 19), '#FFFFFF'));
piece('ground-tufts', a => {
  seed = 5;
  for (let i = 0; i < 7; i++) {
    const x = -80 + i * 27 + rnd() * 8,
      y = (rnd() - 0.5) * 34;
    for (const [l, h] of [
      [-9, 17],
      [0, 25],
      [9, 16],
    ])
      a.line(open(`${x + l * 0.3},${y} ${x + l * 0.6},${y - h * 0.6} ${x + l},${y - h}`), '#FFFFFF', 5);
  }
});
function slabs(a, cols, rows, w, h, s0, gap = 9) {
  seed = s0;
  for (let r = 0; r < rows; r++)
    for (let c = 0; c < cols; c++) {
      const x = (c - (cols - 1) / 2 + (r % 2 ? 0.25 : -0.25)) * w,
        y = (r - (rows - 1) / 2) * h,
        j = () => (rnd() - 0.5) * 9,
        W2 = w / 2 - gap / 2,
        H2 = h / 2 - gap / 2,
        q = 8;
      const p = S(
        `${x - W2 + q + j()},${y - H2 + j() * 0.4} ${x + W2 - q + j()},${y - H2 + j() * 0.4} ${x + W2 + j() * 0.4},${y - H2 + q + 2} ${x + W2 + j() * 0.4},${y + H2 - q} ${x + W2 - q + j()},${y + H2} ${x - W2 + q + j()},${y + H2} ${x - W2 + j() * 0.4},${y + H2 - q} ${x - W2 + j() * 0.4},${y - H2 + q}`,
        { tension: 0.28 },
      );
      const tone = ['#C9BBA8', '#BDB0A4', '#D2C5AE', '#C2B7AE'][Math.floor(rnd() * 4)];
      a.fill(moved(p, 0, 6), '#7E7490');
      a.fill(p, tone);
      a.fill(cut(p, moved(p, 3, 4)), mix(tone, '#FFF6DC', 0.5));
      if (rnd() > 0.88) a.fill(both(p, ellipse(x - W2 * 0.6, y + H2 * 0.7, W2 * 0.5, H2 * 0.5)), mix(tone, '#6E9E78', 0.4));
    }
}
piece('ground-slabs', a => slabs(a, 4, 4, 90, 52, 23), { frame: [-204, -106, 408, 212] }); // repeats every 360 by 208
piece('ground-steps', a => slabs(a, 2, 2, 90, 52, 41, 12));
piece(
  'water',
  a => {
    // repeats every 360 units from left to right; banks above and below
    a.fill(rect(0, 0, 360, 176), '#8C87A4');
    a.fill(rect(0, 0, 360, 10), '#C9C4D2');
    a.fill(rect(0, 26, 360, 150), '#4F6FB4');
    a.fill(rect(0, 26, 360, 26), '#34508E');
    for (let i = 0; i < 6; i++) {
      a.line(open(`${i * 60 + 30},11! ${i * 60 + 30},26!`), '#6E6A8C', 4, { cap: 'butt' });
    }
    a.line(open('0,26! 360,26!'), '#1E1729', 5, { cap: 'butt' });
    for (const [x, y, l] of [
      [40, 78, 70],
      [190, 70, 110],
      [110, 104, 90],
      [270, 112, 60],
      [30, 132, 60],
      [200, 142, 90],
    ])
      a.line(open(`${x},${y} ${x + l / 2},${y - 4} ${x + l},${y}`), '#86A6E0', 5);
    a.fill(rect(0, 160, 360, 24), '#B9B4C4');
    a.fill(rect(0, 160, 360, 5), '#DAD6DE');
    a.line(open('0,160! 360,160!'), '#1E1729', 5, { cap: 'butt' });
  },
  { frame: [0, 0, 360, 184] },
);
piece('flowers', a => {
  seed = 13;
  const kinds = ['#FFF6E0', '#F9D77A', '#F2A6B4', '#A9B8F0'];
  for (let i = 0; i < 13; i++) {
    const x = (i - 6) * 17 + (rnd() - 0.5) * 14,
      y = (rnd() - 0.5) * 64,
      r = 4.5 + rnd() * 2.5,
      c = kinds[Math.floor(rnd() * 4)];
    a.line(open(`${x - 3},${y + 16} ${x - 1},${y + 8} ${x},${y}`), '#6E9E78', 4);
    for (let k = 0; k < 5; k++) a.fill(circle(x + Math.cos(k * 1.257) * r, y + Math.sin(k * 1.257) * r * 0.8, r * 0.72), c);
    a.fill(circle(x, y, r * 0.55), '#E59A3C');
  }
});
piece('ink-spill', a => {
  // from which Blots grow
  const pool = unite(ellipse(0, 0, 84, 30), ellipse(-52, 14, 46, 20), ellipse(48, -14, 56, 20), ellipse(40, 18, 40, 15), ellipse(-40, -16, 40, 14));
  a.fill(pool, '#3B3570');
  for (const [x, y, r] of [
    [-118, 10, 14],
    [112, 12, 17],
    [-92, -20, 9],
    [88, 32, 9],
    [142, -4, 7],
    [-20, 44, 10],
  ])
    a.fill(ellipse(x, y, r, r * 0.6), '#3B3570');
  a.fill(cut(ellipse(-10, -4, 66, 20), ellipse(-4, 2, 66, 20)), '#8F88D8');
  a.fill(ellipse(50, -16, 22, 6), '#6A62B8');
  a.fill(ellipse(30, 14, 12, 4), '#6A62B8');
});
piece('lily', a => {
  a.solid(cut(ellipse(0, 0, 34, 17), S('0,0! 40,-20! 44,2!')), '#5FA07E', { ink: 0, shade: [3, 4] });
  a.solid(cut(ellipse(44, 18, 22, 11), S('44,18! 20,4! 16,16!')), '#6FB088', { ink: 0, shade: [3, 3] });
  a.fill(S('-8,-4 -12,-16 0,-24 12,-16 8,-4'), '#F9BEC4');
  a.fill(S('-4,-4 0,-18 4,-4'), '#FFF1EC');
});
piece('cat', a => {
  // sits in every town; where it looks, something is hidden
  a.line(open('-16,-6 -34,-4 -38,-20 -30,-28'), '#1E1729', 14);
  a.line(open('-16,-6 -34,-4 -38,-20 -30,-28'), '#E8944A', 7.5);
  const b = S('-20,0! -24,-22 -12,-42 8,-42 20,-24 20,0!');
  a.solid(b, '#F7E9CB', { ink: 7, shade: [5, 4] });
  a.fill(both(b, S('-30,-4 -22,-40 -2,-46 -6,-24 -14,-4')), '#E8944A');
  const h = S('-14,-58 -12,-84! 0,-74 12,-75 26,-84! 27,-58 20,-44 6,-40 -8,-44');
  a.solid(h, '#F7E9CB', { ink: 7, shade: [4, 4] });
  a.fill(both(h, S('-16,-90! 2,-80! 2,-64 -8,-56 -18,-56')), '#E8944A');
  a.fill(both(h, S('16,-74! 28,-90! 30,-66 22,-66')), '#6A4A5A');
  a.line(open('-4,-60 1,-57 6,-60'), '#1E1729', 3.5);
  a.line(open('14,-60 18,-57 23,-60'), '#1E1729', 3.5);
  a.fill(S('8,-55! 14,-55! 11,-51!'), '#DB6A5A');
  a.line(open('-12,-44 4,-38 20,-43'), W.red, 5);
});
piece('pebbles', a => {
  for (const [x, y, r] of [
    [-60, 4, 13],
    [-34, -8, 8],
    [8, 2, 10],
    [42, 12, 7],
    [66, -6, 12],
  ]) {
    a.fill(ellipse(x + 1, y + 4, r * 1.1, r * 0.75), '#7E7490');
    a.fill(ellipse(x, y, r * 1.1, r * 0.75), '#C9BBB0');
    a.fill(ellipse(x - r * 0.25, y - r * 0.2, r * 0.5, r * 0.28), '#E6DACA');
  }
});
piece('petals', a => {
  seed = 31;
  for (let i = 0; i < 16; i++) {
    const x = rnd() * 260 - 130,
      y = rnd() * 110 - 55,
      p = turned(S(`${x - 7},${y}! ${x},${y - 5} ${x + 7},${y}! ${x},${y + 5}`), rnd() * 180, x, y);
    a.fill(p, rnd() > 0.5 ? '#F9BEC4' : '#FFDCDA');
  }
});

module.exports = { W, rnd, roof, lattice, glow, lamp, dab, slabs };
