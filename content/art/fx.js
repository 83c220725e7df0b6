// Effects and drops, never tinted by the map's light. light-pool, sunray and reflection are added to what is below.
const { piece, S, open, circle, ellipse, rect, moved, unite, cut, both, turned, mix } = require('art')(module);
const { W, lamp } = require('./map.js');

piece('shadow', a => a.fill(ellipse(0, 0, 60, 20), '#120E2A', { op: 0.45 }));
piece(
  'light-pool',
  a =>
    a.fill(ellipse(0, 0, 256, 256), {
      rad: [0, 0, 256],
      stops: [
        [0, '#FFC060', 0.6],
        [0.3, '#F8A840', 0.36],
        [0.65, '#C88428', 0.12],
        [1, '#A87020', 0],
      ],
    }),
  { frame: [-256, -256, 512, 512], pixels: 0.5 },
);
piece('light-pillar', a => {
  a.fill(S('-34,0! -26,-60 -24,-230! 24,-230! 26,-60 34,0! 0,12'), {
    lin: [0, 0, 0, -230],
    stops: [
      [0, '#FFFFFF', 0.85],
      [0.3, '#FFFFFF', 0.35],
      [1, '#FFFFFF', 0],
    ],
  });
  a.fill(S('-10,0! -8,-200! 8,-200! 10,0!'), {
    lin: [0, 0, 0, -200],
    stops: [
      [0, '#FFFFFF', 0.9],
      [1, '#FFFFFF', 0],
    ],
  });
});
piece(
  'sunray',
  a =>
    a.fill(rect(-90, -900, 180, 1800), {
      lin: [-90, 0, 90, 0],
      stops: [
        [0, '#FFB060', 0],
        [0.5, '#FFB060', 0.42],
        [1, '#FFB060', 0],
      ],
    }),
  { pixels: 0.25 },
);
piece('firefly', a => {
  a.fill(circle(0, 0, 22), {
    rad: [0, 0, 22],
    stops: [
      [0, '#FFE08A', 0.75],
      [0.3, '#FFC95A', 0.3],
      [1, '#FFB040', 0],
    ],
  });
  a.fill(circle(0, 0, 4), '#FFF8D8');
});
piece('petal', a => {
  const p = S('-9,0! -2,-7 7,-5 9,1! 4,6 -4,5');
  a.fill(p, '#F9BEC4');
  a.fill(both(p, S('-9,-8 10,-8 10,-1 -9,0')), '#FFDCDA');
});
piece('ripple', a => {
  // light on moving water
  a.fill(S('-60,0! -30,-5 0,-6 30,-5 60,0! 30,1 0,2 -30,1'), '#FFFFFF');
  a.fill(S('-14,14! 4,10 26,10 44,14! 26,15 4,15'), '#FFFFFF', { op: 0.8 });
});
piece('reflection', a => {
  for (const [y, w, o] of [
    [0, 30, 0.75],
    [15, 44, 0.6],
    [30, 34, 0.5],
    [45, 50, 0.36],
    [60, 30, 0.28],
    [75, 40, 0.18],
  ])
    a.line(open(`${-w},${y} 0,${y - 3} ${w},${y}`), '#FFC060', 7, { op: o });
});
piece('pinwheel', a => {
  for (let i = 0; i < 4; i++)
    a.solid(turned(S('0,0! -8,-20 2,-38 30,-47! 26,-28 22,-11 0,0!'), i * 90, 0, 0), i % 2 ? '#DB4429' : '#DCE6F2', { ink: 7, shade: [3, 3], light: [2, 2] });
  a.solid(circle(0, 0, 8), W.gold, { ink: 6, shade: 0 });
});
piece('trail', a => {
  // flies to the right, its head at the pivot
  a.fill(S('0,-30! -60,-34 -150,-20 -250,6! -150,12 -60,26 0,30! 14,0'), {
    lin: [0, 0, -250, 0],
    stops: [
      [0, '#FFE9B8', 0.8],
      [0.5, '#FFB86A', 0.45],
      [1, '#FF8A4A', 0],
    ],
  });
  a.line(open('-20,-18 -90,-17 -170,-6'), '#FFFFFF', 5, { op: 0.8 });
  a.line(open('-26,16 -80,15 -130,12'), '#FFFFFF', 4, { op: 0.7 });
});
piece('slash', a => {
  const c = cut(circle(0, 0, 100), ellipse(-26, 14, 100, 96));
  a.fill(c, {
    lin: [60, -90, 40, 96],
    stops: [
      [0, '#FFFFFF', 0],
      [0.4, '#FFF6D8', 0.95],
      [1, '#FFC060', 0],
    ],
  });
});
for (const [name, rim, glow] of [
  ['hit', '#FF8A3C', '#FFD56A'],
  ['hit-fire', '#E8412A', '#FFA23C'],
  ['hit-water', '#3E8FF0', '#A4DEFF'],
  ['hit-wind', '#2FB486', '#B9F5D6'],
  ['hit-electric', '#8A6BF0', '#FFE98A'],
  ['hit-earth', '#9A6636', '#EBC88E'],
])
  piece(name, a => {
    const star = r0 =>
      S(
        Array.from({ length: 16 }, (_, k) => {
          const g = ((k * 22.5 + 8) * Math.PI) / 180,
            r = (k % 2 ? 36 : [92, 64, 78, 58][(k / 2) % 4]) * r0;
          return `${(Math.cos(g) * r).toFixed(1)},${(Math.sin(g) * r).toFixed(1)}!`;
        }).join(' '),
      );
    a.fill(star(1), rim, { op: 0.92 });
    a.fill(star(0.68), glow);
    a.fill(star(0.4), '#FFFDF0');
  });
// What skills look like. Those that fly do it to the right; those that stand have their pivot on the ground.
piece('bolt', a => {
  a.fill(S('0,0! 44,-132! 14,-128! 62,-262! 30,-258! 58,-400! -2,-400! -24,-226! 8,-232! -32,-100! 2,-106!'), '#FFB83C', { op: 0.92 });
  a.fill(S('1,-22! 30,-122! 2,-117! 46,-251! 18,-247! 42,-394! 10,-394! -10,-238! 20,-243! -18,-112! 12,-117!'), '#FFFDF0');
});
piece('spark', a => {
  a.fill(S('46,0! 12,9! 6,34! -8,12! -44,18! -16,0! -34,-24! -4,-12! 10,-40! 14,-9!'), '#FFB83C', { op: 0.92 });
  a.fill(S('26,0! 6,5! 2,16! -6,6! -24,8! -8,0! -18,-12! -2,-6! 5,-20! 7,-5!'), '#FFFDF0');
});
piece('whirl', a => {
  // one turn of a whirlwind: a band that runs round, its open end at the right
  a.solid(S('-100,0 -70,-26 0,-36 74,-28 104,-4! 66,-16 0,-20 -52,-13 -66,0 -40,15 20,20 84,12! 40,32 -40,32 -86,20'), '#CFF3DC', { ink: 6, shade: [4, 4], dark: '#5FBE92' });
  a.line(open('-78,2 -56,-15 0,-27 52,-22'), '#FFFFFF', 4, { op: 0.9 });
});
piece('wave', a => {
  a.solid(S('-150,0! -128,-40 -70,-84 -10,-150 64,-170 120,-132 126,-84! 106,-108 74,-106 62,-78 78,-40 120,0!'), '#4B97E8', { ink: 8, shade: [10, 8], dark: '#2A5FB4', light: [4, 5] });
  a.line(open('-92,-18 -40,-58 0,-104 50,-128'), '#A9DBFF', 8, { op: 0.9 });
  a.line(open('-46,-14 -6,-44 20,-78'), '#A9DBFF', 6, { op: 0.7 });
  for (const [x, y, r] of [
    [124, -86, 17],
    [104, -112, 15],
    [134, -112, 12],
    [84, -132, 12],
    [-138, -8, 15],
    [-112, -14, 18],
    [104, -4, 16],
  ])
    a.solid(circle(x, y, r), '#F4FBFF', { ink: 5, shade: [3, 3], dark: '#B9D9F2' });
});
const flame = (edge, middle, heart) => a => {
  a.fill(S('0,0 -30,-10 -36,-44 -16,-74! -10,-56 4,-84 10,-118! 30,-82 38,-44 28,-10'), edge, { op: 0.95 });
  a.fill(S('0,-4 -20,-14 -22,-38 -8,-56 6,-82! 22,-52 24,-24 16,-8'), middle);
  a.fill(S('1,-6 -10,-14 -10,-30 4,-50! 14,-28 11,-11'), heart);
};
piece('flame', flame('#E9552F', '#FF9A3C', '#FFF0B0'));
piece('foxfire', flame('#6A5CE0', '#86CEFF', '#F4FDFF'));
piece('dart', a => {
  a.solid(S('52,0! -44,-34! -26,0! -44,34!'), '#FFF6E0', { ink: 7, shade: [5, 5], dark: '#CFC8E8', light: [2, 3] });
  a.line(open('-26,0! 46,0!'), '#B8A48C', 3.5);
});
piece('rocket', a => {
  a.line(open('-20,10! -78,14!'), '#1E1729', 11);
  a.line(open('-20,10! -78,14!'), '#C89A5A', 5);
  a.solid(rect(-38, -18, 62, 36, 6), '#FFF6E0', { ink: 7, shade: [3, 6], dark: '#CFC8E8', light: [2, 3] });
  for (const x of [-26, -4]) a.fill(S(`${x},18! ${x + 8},-18! ${x + 19},-18! ${x + 11},18!`), '#D13822');
  a.solid(S('62,0! 20,-26! 20,26!'), '#D13822', { ink: 7, shade: [3, 6], light: [2, 3] });
});
piece('splash', a => {
  a.solid(S('-78,0 -84,-20! -56,-22 -58,-60! -34,-32 -14,-86! 2,-36 34,-72! 34,-28 74,-44! 62,-14 78,0 0,12'), '#5B3FA8', { ink: 7, shade: [6, 6], light: [3, 4] });
  for (const [x, y, r] of [
    [-70, -78, 9],
    [16, -102, 8],
    [62, -74, 10],
  ])
    a.solid(circle(x, y, r), '#5B3FA8', { ink: 5, shade: [2, 2] });
});
piece('ink-stain', a => {
  // on whoever was splashed
  const stain = S('-34,-4 -30,-24 -14,-26 -6,-40 8,-38 12,-26 32,-24 38,-6 28,8 24,14! 23,34 17,35 15,15! 4,14! 3,48 -4,49 -6,14! -22,12');
  a.solid(stain, '#6A55D0', { ink: 5, shade: [4, 4] });
  a.fill(ellipse(-12, -16, 9, 5), '#B8AAF6');
  for (const [x, y, r] of [
    [-40, -34, 6],
    [38, -36, 8],
    [-36, 24, 5],
  ])
    a.solid(circle(x, y, r), '#6A55D0', { ink: 4 });
});
piece('shock', a => {
  // runs over the ground
  const ring = cut(ellipse(0, 0, 150, 90), ellipse(0, 4, 122, 68));
  a.fill(ring, '#FFD98A', { op: 0.85 });
  a.fill(cut(ellipse(0, 0, 140, 83), ellipse(0, 2, 130, 75)), '#FFFDF0');
});
piece('tombstone', a => {
  a.solid(S('-34,-14! -36,-74 -24,-106 0,-116 24,-106 36,-74 34,-14!'), W.stone, { ink: 8, shade: [9, 4], light: [3, 5] });
  for (let i = 0; i < 4; i++) a.fill(turned(S('-2,-72! -6,-82 -1,-91 13,-95! 11,-86 9,-77 -2,-72!'), i * 90, -2, -72), '#5D5974');
  a.fill(S('-35,-30! -24,-36 -14,-24 -4,-16! -34,-14!'), W.leaf);
  a.solid(S('-50,2! 50,2! 44,-18! -44,-18!'), W.stone, { ink: 8, shade: [7, 5], light: [2, 4] });
  a.solid(S('-37,-50! 0,-45 37,-50! 37,-39! 0,-34 -37,-39!'), W.red, { ink: 5, shade: [3, 3] });
  lamp(a, 40, -36, 0.62);
});
// Gear, twice its size in the field as bodies are. 0,0 is where it sits on the back.
const lampOnPole = color => a => {
  const pole = open('26,40 -40,-50 -110,-140 -176,-176');
  a.line(pole, '#1E1729', 25);
  a.line(pole, '#B8794A', 13);
  a.line(open('-44,-59 -110,-143 -170,-177'), '#DDA873', 4);
  lamp(a, -168, -158, 1.45, color);
  a.solid(circle(-170, -174, 10), W.gold, { ink: 8, shade: [3, 3] });
};
piece('gear-pole', lampOnPole('#FFC765'), { pixels: 0.75 });
piece('gear-lantern', lampOnPole('#F2708A'), { pixels: 0.75 });
piece(
  'gear-wing',
  a => {
    for (const [points, color] of [
      ['0,0! -150,36! -112,-26!', '#C9BFDE'],
      ['0,0! -206,-38! -126,-76!', '#E6D9C6'],
      ['0,0! -150,-70! -222,-160! -84,-112!', W.cream],
    ])
      a.solid(S(points), color, { ink: 12, shade: [6, 6], light: [3, 4] });
    a.line(open('-20,-14! -190,-140!'), W.red, 7);
  },
  { pixels: 0.75 },
);
piece('mark-quest', a => {
  a.solid(S('0,0! -14,-14 -34,-30 -34,-58 0,-76 34,-58 34,-30 14,-14'), W.gold, { ink: 9, shade: [5, 5], light: [3, 4] });
  a.fill(S('-7,-64! 7,-64! 4,-36! -4,-36!'), '#1E1729');
  a.fill(circle(0, -26, 5.5), '#1E1729');
});
piece('puff', a => {
  for (const [x, y, r] of [
    [-34, 0, 22],
    [0, -12, 30],
    [34, -2, 20],
    [10, 10, 24],
  ])
    a.fill(circle(x, y, r), '#F7E9CB', { op: 0.5 });
});
piece('drop-bag', a => {
  a.solid(S('-30,-6 -34,-32 -14,-52! 14,-52! 34,-32 30,-6 0,2'), '#B8794A', { ink: 7, shade: [6, 5], light: [3, 4] });
  a.solid(S('-18,-68! -6,-60 8,-70! 18,-62! 12,-50! -12,-50!'), '#B8794A', { ink: 6, shade: 0 });
  a.line(open('-15,-50! 15,-50!'), W.gold, 7);
  a.fill(S('0,-36! 8,-25! 0,-14! -8,-25!'), W.gold);
});
piece('drop-coins', a => {
  for (const [x, y] of [
    [-18, -8],
    [16, -10],
    [-2, -22],
  ]) {
    a.solid(ellipse(x, y, 18, 13), '#F2B944', { ink: 6, shade: [0, 4], dark: '#A86A12', light: [0, 3] });
    a.line(ellipse(x, y - 1, 10, 6), '#B9781B', 2.5);
  }
});
