// The Keeper of Hours: his body is an hourglass, and his spade buries what is forgotten, one grain at a time.
const { body, lids, S, open, polygon, circle, ellipse, rect, both, cut, turned, moved, mix, INK, DUSK } = require('art')(module);
const C = { glass: '#DDEFEF', sand: '#F0BE62', sandDark: '#D08F3A', wood: '#8C4A2C', rim: '#F2C95A', robe: '#2F8C8C', robeLit: '#8FD8CC', skin: '#C98A5E', beard: '#FFF3DC', steel: '#DCE6F2', broken: 0 };
const near = color => color,
  far = color => mix(color, DUSK, 0.24);

const cap = (a, y) => {
  const plate = S(`-196,${y}! 196,${y}! 216,${y + 30} 196,${y + 60}! -196,${y + 60}! -216,${y + 30}`);
  a.solid(plate, C.wood, { light: [5, 6], shade: [9, 10] });
  a.fill(both(plate, rect(-220, y + 22, 440, 15)), C.rim);
};
const foot = (name, x, shade) => ({
  name,
  parent: 'Body',
  pivot: [x, -70],
  draw: a => a.solid(moved(S('-40,-76! 34,-76! 40,-44 66,-26 68,2! -46,2! -56,-30'), x, 0), shade(C.wood), { light: [4, 5], shade: [8, 7] }),
});
const sleeve = (points, color, cuff) => a => {
  const arm = S(points);
  a.solid(arm, color, { light: [5, 6], bright: C.robeLit, shade: [8, 8] });
  a.fill(both(arm, S(cuff)), C.rim);
};

body('god-sand', [
  foot('FootFar', 92, far),
  foot('FootNear', -84, near),
  { name: 'Body', parent: null, pivot: [0, -60] },
  {
    name: 'ArmFar',
    parent: 'Body',
    pivot: [140, -458],
    draw: a => {
      a.solid(S('262,-330 296,-330 306,-302 288,-280 262,-284 250,-306'), far(C.skin), { ink: 11, shade: [5, 5] });
      sleeve('116,-488 186,-484 246,-444 310,-352! 286,-322 246,-318! 204,-388 124,-420', far(C.robe), '330,-364! 300,-322 236,-300! 230,-336! 280,-346 306,-378!')(a);
    },
  },
  {
    name: 'Glass',
    parent: 'Body',
    pivot: [0, -298],
    draw: a => {
      const glass = S('-138,-94! -166,-170 -128,-244 -24,-298! -128,-352 -166,-426 -138,-502! 138,-502! 166,-426 128,-352 24,-298! 128,-244 166,-170 138,-94!');
      a.under(glass);
      a.fill(glass, C.glass);
      a.fill(cut(glass, moved(glass, -13, 0)), '#A8C4D0');
      const sand = S('-180,-430! -90,-420 0,-404 90,-424 180,-436! 150,-350 30,-300 14,-200! 60,-160 150,-130 180,-80! -180,-80! -150,-130 -60,-160 -14,-200! -30,-300 -150,-350'),
        grains = both(glass, sand);
      a.fill(grains, C.sand);
      a.fill(cut(grains, moved(grains, -12, 6)), C.sandDark);
      for (const [x, y] of [[-70, -380], [-20, -372], [50, -388], [-30, -346], [20, -350], [-80, -116], [-20, -132], [40, -118], [90, -110], [4, -160]]) a.fill(circle(x, y, 6), C.sandDark);
      a.fill(both(glass, S('-130,-486! -104,-486! -128,-430 -106,-374! -134,-374! -158,-430')), '#FFFFFF', { op: 0.85 });
      a.fill(both(glass, S('-100,-222! -130,-170 -112,-116! -140,-116! -160,-170 -126,-222!')), '#FFFFFF', { op: 0.7 });
      a.line(glass, INK, 5);
      if (C.broken) a.line(open('-150,-420! -96,-398! -110,-360! -60,-340!'), INK, 6);
      if (C.broken) a.line(open('-96,-398! -70,-426!'), INK, 6);
      if (C.broken === 1) {
        // mended with paper, more than once
        for (const [x, y, lean] of [[92, -180, 24], [-96, -196, -32]]) a.solid(turned(rect(x - 40, y - 16, 80, 32, 4), lean, x, y), '#F1DDB4', { ink: 7, shade: [4, 5] });
      }
      if (C.broken === 2) {
        a.fill(polygon('40,-330 84,-372 70,-404 118,-398 128,-440 172,-452 190,-380 140,-330'), INK);
        for (const points of ['176,-400 232,-428 210,-380', '166,-346 224,-336 182,-312']) a.solid(polygon(points), C.glass, { ink: 8, shade: [4, 4] });
      }
      cap(a, -560);
      cap(a, -98);
    },
  },
  {
    name: 'Head',
    parent: 'Body',
    pivot: [3, -550],
    draw: a => {
      a.solid(S('-107,-564! -115,-626 -78,-712 11,-752 100,-718 137,-634 129,-564! 70,-542 -48,-542'), C.robe, { light: [6, 8], bright: C.robeLit, shade: [11, 12] });
      const face = S('28,-707 90,-686 112,-634 100,-584 36,-559 -31,-581 -51,-634 -31,-686');
      a.solid(face, C.skin, { ink: 10, shade: [8, 9] });
      a.fill(both(face, S('-65,-727! 120,-727! 120,-668! 36,-695 -65,-660!')), far(C.skin));
      for (const [x, r] of [[14, 12], [70, 10]]) {
        a.fill(ellipse(x, -636, r, 13), INK);
        a.fill(ellipse(x + 4, -658, r * 0.4, 5), '#FFFFFF');
      }
      // heavy brows, white as the beard
      a.solid(S('-28,-649! 3,-668 36,-643! 11,-649 -19,-636!'), C.beard, { ink: 8, shade: 0 });
      a.solid(S('105,-653! 80,-666 50,-643! 71,-649 100,-638!'), C.beard, { ink: 8, shade: 0 });
      a.solid(ellipse(46, -619, 13, 11), C.skin, { ink: 7, shade: [4, 4] });
      // a sundial on his brow
      a.solid(circle(28, -720, 26), C.rim, { ink: 10, shade: [5, 5], light: [3, 4] });
      a.line(open('28,-735! 28,-720! 40,-713!'), C.wood, 6);
    },
  },
  lids('Head', () => C.skin, [[14, -634, 13, 13], [70, -634, 12, 13]], { wide: 1, corner: 0, middle: 0.46, ink: 7 }),
  {
    name: 'Beard',
    parent: 'Head',
    pivot: [41, -597],
    loose: 0.4,
    draw: a => {
      a.solid(S('41,-604! 73,-616 117,-597! 112,-542 83,-483 45,-441! 8,-483 -31,-542 -44,-597! 6,-616'), C.beard, { ink: 11, light: 0, shade: [8, 8], dark: '#DCC3AE' });
      a.line(open('23,-567 28,-525 40,-483'), '#DCC3AE', 6);
      a.line(open('63,-567 61,-534 55,-500'), '#DCC3AE', 6);
    },
  },
  {
    name: 'ArmNear',
    parent: 'Body',
    pivot: [-140, -458],
    draw: a => {
      // the spade
      a.line(open('-262,-400! -262,-130!'), INK, 26);
      a.line(open('-262,-400! -262,-130!'), '#C58A4E', 13);
      a.solid(rect(-292, -416, 60, 24, 10), C.wood, { ink: 11, shade: [4, 5] });
      a.solid(S('-306,-170! -218,-170! -212,-110 -262,-40! -312,-110'), C.steel, { light: [4, 5], shade: [9, 6] });
      a.solid(S('-290,-328 -262,-336 -234,-324 -230,-290 -262,-278 -294,-292'), C.skin, { ink: 11, shade: [6, 6] });
      sleeve('-112,-492 -184,-486 -246,-446 -310,-356! -280,-322 -238,-320! -200,-388 -118,-416', C.robe, '-330,-372! -280,-334 -226,-336! -226,-300! -320,-300!')(a);
    },
  },
], {
  palette: C,
  portrait: ['Head', 'Beard'],
  skins: {
    grudge: { sand: '#D2563E', sandDark: '#962F2C', wood: '#5A4A52', rim: '#B9B4C4', robe: '#7A2F3A', robeLit: '#D88A84', beard: '#D9D3DC', broken: 1 },
    fallen: { glass: '#CFC8EA', sand: '#8C5AE0', sandDark: '#5A34A4', wood: '#33284E', rim: '#9A86C8', robe: '#3A2C5E', robeLit: '#8A74C4', skin: '#9A94B8', beard: '#E8E0F4', broken: 2 },
  },
  motions: {
    idle: { time: 2, loop: true, poses: { 0: { Beard: -3 }, 0.5: { Glass: 2, Head: -3, Beard: 5, ArmNear: 4, ArmFar: -4, swell: 0.015 } } },
    run: {
      time: 0.8,
      loop: true,
      poses: {
        0: { Body: -8, Head: 5, ArmNear: 8, ArmFar: 6, FootNear: 10 },
        0.25: { lift: 24 },
        0.5: { Body: 8, Head: -5, ArmNear: -6, ArmFar: -8, FootFar: -10 },
        0.75: { lift: 24 },
      },
    },
    attack1: {
      time: 0.7,
      poses: { 0: {}, 0.3: { Body: -7, Glass: -6, ArmNear: 52, ArmFar: 16, Head: -8 }, 0.5: { Body: 8, Glass: 6, ArmNear: -116, ArmFar: -24, Head: 8, Beard: 14 }, 0.7: { ArmNear: -80, Body: 4 }, 1: {} },
    },
    // He turns the hour over. On its head it looks much the same, so it may jump back at the end.
    attack2: {
      time: 1.2,
      poses: {
        0: {},
        0.2: { Glass: -16, ArmNear: 24, ArmFar: -24, swell: -0.04 },
        0.42: { Glass: 110, ArmNear: 60, ArmFar: -60, Head: -8, Beard: 20, lift: 110 },
        0.58: { Glass: 180, ArmNear: 10, ArmFar: -10, Head: 6, swell: -0.07 },
        0.72: { Glass: 180 },
        0.999: { Glass: 180 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -6, Glass: -8, Head: -10, Beard: 20, ArmNear: 16, ArmFar: 10 }, 1: {} } },
    stun: { time: 1.3, loop: true, poses: { 0: { Glass: 12, Head: 12, ArmNear: -6 }, 0.5: { Glass: -12, Head: -12, ArmFar: 6 } } },
    fall: { time: 0.9, poses: { 0: { Body: -8 }, 0.55: { Body: 30, ArmNear: 40, ArmFar: -60, lift: 40 }, 1: { Body: 82, Head: -12, Beard: 24, ArmNear: -50, ArmFar: -76, lift: 122 } } },
  },
});
