// The Ridge Runner: a postman who is nearly all legs. He blows out candles for a living, hence the cheeks.
const { body, lids, S, open, polygon, circle, ellipse, spiked, rect, both, turned, moved, unite, mix, INK, DUSK } = require('art')(module);
const C = { coat: '#2F9A6E', dark: '#1E6B58', lit: '#A9E8B4', skin: '#EAF6D8', cream: '#FFF4DA', gold: '#F2B944', leather: '#A8653A', blush: '#8FD0A0', head: 'hair' };
const far = color => mix(color, DUSK, 0.24),
  near = color => color;

// A limb from one joint to the next, so many units thick at each
const limb = ([x1, y1], w1, [x2, y2], w2) => {
  const long = Math.hypot(x2 - x1, y2 - y1),
    [nx, ny] = [(y1 - y2) / long, (x2 - x1) / long],
    at = (t, w) => `${x1 + (x2 - x1) * t + nx * w},${y1 + (y2 - y1) * t + ny * w}`;
  return S([at(-0.06, w1 * 0.7), at(0.12, w1), at(0.6, (w1 + w2) / 2), at(1, w2), at(1.06, 0), at(1, -w2), at(0.6, -(w1 + w2) / 2), at(0.12, -w1), at(-0.06, -w1 * 0.7)].join(' '));
};
const leg = (side, shade, hip, knee, foot) => [
  {
    name: 'Thigh' + side,
    parent: 'Body',
    pivot: hip,
    draw: a => a.solid(limb(hip, 46, knee, 30), shade(C.coat), { light: [5, 5], shade: [9, 8] }),
  },
  {
    name: 'Shin' + side,
    parent: 'Thigh' + side,
    pivot: knee,
    draw: a => {
      const [x, y] = foot,
        shin = limb(knee, 28, [x, y - 34], 18),
        sole = moved(S('-34,-44 16,-48 44,-30 92,-18! 88,4! -36,4! -42,-20'), x, y);
      // a leaf at the heel, where others have a wing
      a.solid(moved(unite(S('-14,-34! -50,-70 -104,-112! -96,-64 -60,-24 -20,-12!'), S('-14,-34! -70,-44 -124,-62! -96,-20 -60,-4 -20,-8!')), x, y), shade(C.lit), { ink: 10, shade: [4, 5] });
      a.solid(shin, shade(C.cream), { light: [4, 4], shade: [8, 6] });
      for (const t of [0.26, 0.42, 0.58, 0.74]) {
        const [cx, cy] = [knee[0] + (x - knee[0]) * t, knee[1] + (y - knee[1]) * t];
        a.fill(both(shin, turned(rect(cx - 50, cy - 7, 100, 13), -14, cx, cy)), shade(C.coat));
      }
      a.solid(sole, shade(C.leather), { light: [4, 5], shade: [6, 7] });
      a.fill(both(sole, moved(rect(-60, -10, 180, 20), x, y)), shade('#6B3D2A'));
    },
  },
];
const letter = (a, x, y, lean) => {
  const at = shape => turned(moved(shape, x, y), lean, x, y);
  a.solid(at(polygon('-34,-22 34,-22 34,22 -34,22')), C.cream, { ink: 10, shade: [4, 4] });
  a.line(at(open('-32,-20! 0,6! 32,-20!')), '#C9A878', 5);
  a.fill(at(circle(0, 6, 8)), C.gold);
};
const [thighFar, shinFar] = leg('Far', far, [24, -530], [170, -330], [196, 0]),
  [thighNear, shinNear] = leg('Near', near, [-24, -530], [-136, -274], [-216, 0]);

// What streams behind his head, and behind those of his relatives
const headwear = {
  hair: a => {
    a.solid(S('34,-829! -34,-844 -95,-824 -181,-844! -138,-803 -206,-794! -138,-763 -189,-734! -112,-727 -138,-691! -60,-701 0,-689!'), C.dark, { light: [5, 7], bright: C.coat, shade: [7, 8] });
    a.line(open('-17,-806 -77,-794 -129,-812'), C.coat, 8);
    a.line(open('-26,-758 -86,-758 -138,-779'), C.coat, 8);
  },
  blossoms: a => {
    a.line(open('20,-776 -60,-800 -130,-780 -210,-800'), INK, 24);
    a.line(open('20,-776 -60,-800 -130,-780 -210,-800'), C.leather, 12);
    for (const [x, y, r] of [[-220, -800, 22], [-160, -760, 26], [-120, -806, 28], [-60, -774, 32], [-14, -812, 26], [-92, -724, 24], [-40, -716, 26]]) {
      for (let i = 0; i < 5; i++) a.solid(turned(ellipse(x, y - r * 0.8, r * 0.56, r * 0.72), i * 72, x, y), i % 2 ? '#FFC4D6' : '#FFDCE6', { ink: 7, shade: [3, 3] });
      a.fill(circle(x, y, r * 0.36), C.gold);
    }
  },
  star: a => {
    a.solid(S('30,-770! -50,-790 -130,-740 -190,-660! -140,-680 -110,-640! -70,-690 -20,-690!'), C.coat, { light: [5, 7], bright: C.lit, shade: [8, 8] });
    const star = spiked(36, -846, 5, 96, 44);
    a.under(star);
    a.fill(star, { rad: [36, -846, 96], stops: [[0, '#FFFCE4'], [0.5, '#FFD76A'], [1, '#F0A030']] });
  },
};

body('god-wind', [
  {
    name: 'Scarf',
    parent: 'Body',
    pivot: [-9, -643],
    loose: 0.6,
    draw: a => {
      const scarf = S('0,-664! -60,-683 -129,-655 -198,-677 -284,-658! -249,-640 -275,-612! -198,-626 -129,-607 -52,-631 0,-626!');
      a.solid(scarf, C.gold, { light: [4, 6], shade: [5, 8] });
      a.line(open('-34,-657 -120,-634 -198,-652 -241,-645'), '#C98A26', 5);
    },
  },
  thighFar,
  shinFar,
  {
    name: 'ArmFar',
    parent: 'Body',
    pivot: [38, -621],
    draw: a => {
      letter(a, 129, -627, -16);
      a.solid(S('96,-627 110,-643 126,-634 122,-614 105,-609'), C.skin, { ink: 10, shade: [4, 4] });
      a.solid(limb([38, -617], 22, [96, -614], 16), far(C.coat), { shade: [6, 6] });
    },
  },
  thighNear,
  shinNear,
  {
    name: 'Body',
    parent: null,
    pivot: [0, -535],
    draw: a => {
      const coat = S('-38,-658! 40,-658! 57,-603 67,-517! 34,-504 0,-512 -34,-500 -71,-514! -58,-603');
      a.solid(coat, C.coat, { light: [5, 6], bright: C.lit, shade: [10, 9] });
      a.fill(both(coat, S('-86,-533! -34,-517 0,-529 34,-521 86,-536! 86,-492! -86,-492!')), C.cream);
      a.fill(both(coat, S('-7,-664! 34,-664! 22,-629 10,-603!')), C.cream);
      a.line(open('-43,-652! 52,-554!'), INK, 20);
      a.line(open('-43,-652! 52,-554!'), C.leather, 10);
    },
  },
  {
    name: 'Bag',
    parent: 'Body',
    pivot: [34, -569],
    loose: 0.5,
    draw: a => {
      letter(a, 26, -571, -18);
      letter(a, 57, -574, 12);
      a.solid(S('2,-567! 84,-567! 91,-526 83,-497! 5,-497! -3,-526'), C.leather, { light: [4, 5], shade: [8, 8] });
      a.solid(S('-2,-569! 88,-569! 83,-535 43,-521 5,-535'), '#C27C48', { ink: 9, shade: [5, 5] });
      a.solid(circle(43, -528, 8), C.gold, { ink: 7, shade: [2, 2] });
    },
  },
  {
    name: 'Hair',
    parent: 'Head',
    pivot: [-17, -750],
    loose: 0.3,
    draw: a => headwear[C.head](a),
  },
  {
    name: 'Head',
    parent: 'Body',
    pivot: [3, -655],
    draw: a => {
      const face = S('26,-825 84,-803 108,-758 120,-717 95,-677 38,-658 -26,-669 -60,-707 -57,-767 -26,-812');
      a.solid(face, C.skin, { light: 0, shade: [9, 9], dark: '#B5D4AC' });
      a.solid(both(face, S('-69,-758! -34,-789 34,-794 112,-772! 112,-844! -69,-844!')), C.dark, { ink: 8, shade: 0, light: [5, 6], bright: C.coat });
      a.solid(S('-65,-772! 17,-798 110,-777! 112,-758! 17,-777 -67,-750!'), C.gold, { ink: 8, shade: [0, 6] });
      for (const [x, r] of [[24, 12], [81, 10]]) {
        a.fill(ellipse(x, -731, r, 19), INK);
        a.fill(ellipse(x + 4, -738, r * 0.42, 6), '#FFFFFF');
      }
      a.line(open('2,-755! 22,-758 41,-744!'), INK, 9);
      a.line(open('100,-755! 84,-758 67,-744!'), INK, 9);
      // a cheek full of wind, and the lips that let it go
      a.solid(ellipse(108, -700, 17, 15), C.skin, { ink: 9, shade: [4, 5], dark: C.blush });
      a.fill(ellipse(115, -700, 7, 8), INK);
      a.solid(ellipse(53, -695, 40, 29), C.skin, { ink: 0, shade: [6, 8], light: [3, 4], dark: C.blush });
      a.line(open('86,-719 96,-700 88,-676'), INK, 6);
      a.solid(ellipse(-33, -727, 12, 16), C.skin, { ink: 8, shade: [4, 4], dark: C.blush });
      // and a breath of it
      a.line(open('138,-710 186,-724 206,-707 191,-693'), C.cream, 9);
      a.line(open('138,-695 165,-688'), C.cream, 8);
    },
  },
  lids('Head', () => C.skin, [[24, -731, 14, 20], [81, -731, 12, 20]], { wide: 1, corner: 0.1, middle: 0.55, ink: 7 }),
  {
    name: 'ArmNear',
    parent: 'Body',
    pivot: [-36, -624],
    draw: a => {
      a.solid(circle(-79, -550, 16), C.skin, { ink: 11, shade: [5, 5], dark: C.blush });
      a.solid(limb([-38, -624], 24, [-74, -569], 18), C.coat, { light: [4, 5], bright: C.lit, shade: [6, 6] });
    },
  },
], {
  palette: C,
  portrait: ['Hair', 'Head'],
  skins: {
    gale: { coat: '#D8608E', dark: '#A23C6C', lit: '#FFD0DE', skin: '#FFF0E4', gold: '#8CC46A', blush: '#F2A0B0', head: 'blossoms' },
    star: { coat: '#3F74C0', dark: '#2A4C8E', lit: '#BFE0FA', skin: '#F0F8FF', gold: '#D8485A', blush: '#A8C8EC', head: 'star' },
  },
  motions: {
    idle: { time: 1.4, loop: true, poses: { 0: { Scarf: -4 }, 0.5: { Scarf: 8, Hair: 5, Head: -3, ArmNear: 8, ArmFar: -6, ThighNear: 2, ShinNear: -4, ThighFar: -2, ShinFar: 4, lift: -6 } } },
    run: {
      time: 0.5,
      loop: true,
      poses: {
        0: { Body: 6, ArmNear: -30, ArmFar: 20, ShinNear: 14 },
        0.25: { Body: 6, ThighNear: -44, ShinNear: 66, ThighFar: 36, Scarf: 10, Hair: 6, lift: 26 },
        0.5: { Body: 6, ThighNear: -66, ShinNear: 8, ThighFar: 64, ShinFar: 24, ArmNear: 40, ArmFar: -20 },
        0.75: { Body: 6, ThighNear: -24, ThighFar: 20, ShinFar: 74, Scarf: 10, Hair: 6, lift: 26 },
      },
    },
    attack1: {
      time: 0.7,
      poses: { 0: {}, 0.3: { Body: -10, Head: -14, ArmFar: -70, ArmNear: 30, ThighNear: 8, ThighFar: 8 }, 0.5: { Body: 12, Head: 12, ArmFar: 36, ArmNear: -40, Scarf: 16, Hair: 14, ThighNear: -12, ThighFar: -12 }, 1: {} },
    },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.45: { Body: -16, Head: 6, ThighNear: 16, ThighFar: -72, ShinFar: -20, ArmNear: 40, ArmFar: -50, lift: 20 },
        0.64: { Body: 12, Head: 6, ThighNear: -10, ThighFar: -8, ShinFar: -4, ArmNear: -30, ArmFar: 20, swell: -0.06 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -12, Head: -12, ArmNear: -30, ArmFar: -50, ThighNear: 12, ThighFar: 12 }, 1: {} } },
    stun: {
      time: 1.2,
      loop: true,
      poses: {
        0: { Body: 8, Head: 14, ThighNear: 4, ShinNear: -12, ThighFar: -16, ShinFar: 14, ArmNear: 20, lift: -14 },
        0.5: { Body: -8, Head: -12, ThighNear: 16, ShinNear: -12, ThighFar: 4, ShinFar: 4, ArmNear: 8, lift: -14 },
      },
    },
    fall: { time: 0.9, poses: { 0: { Body: -10, Head: -10 }, 0.5: { Body: -44, ThighNear: -26, ThighFar: 30, ShinFar: -20, ArmFar: -60, lift: -150 }, 1: { Body: -74, Head: -6, Scarf: 50, Hair: 20, ThighNear: -38, ThighFar: 10, ShinFar: -26, ArmNear: 30, ArmFar: -40, lift: -448 } } },
  },
});
