// The Lady of the Deep Pool: one long wave, from the curl behind her to the crest that breaks over her head. She has no
// legs, and the lanterns that were set afloat still ride on her.
const { body, lids, S, open, circle, ellipse, rect, both, turned, moved, unite, mix, INK, DUSK } = require('art')(module);
const C = { sea: '#2F74CE', deep: '#1F4C9C', lit: '#7CCBF4', foam: '#F3FBFF', skin: '#DDF1FA', lip: '#3B57A8', lamp: ['#FFF6CC', '#FFC765', '#E8703A'], frozen: false };
const foamShade = { dark: '#A9CDEA', shade: [6, 7] };
// Foam; on her frozen sister every bubble is a splinter of ice
const splinter = (x, y, r) => turned(S(`${x},${y - r * 1.9}! ${x + r * 0.8},${y}! ${x},${y + r * 0.9}! ${x - r * 0.8},${y}!`), x * 0.22, x, y);
const foam = (a, spots) => a.solid(spots.map(([x, y, r]) => (C.frozen ? splinter : circle)(x, y, r)).reduce((one, two) => unite(one, two)), C.foam, foamShade);
const currents = (a, ...lines) => lines.forEach(([points, color = C.lit, width = 9]) => a.line(open(points), color, width));

const afloat = (a, x, y, lean) => {
  const at = shape => turned(moved(shape, x, y), lean, x, y),
    lamp = at(S('-24,-62! 24,-62! 32,-36 24,-10! -24,-10! -32,-36'));
  a.solid(at(S('-46,-14! 46,-14! 30,14! -30,14!')), '#B8482F', { ink: 10, shade: [5, 5] });
  a.under(lamp, 10);
  a.fill(lamp, { rad: [x, y - 36, 40], stops: C.lamp.map((color, i) => [i / 2, color]) });
  a.line(at(open('-30,-44! 30,-44!')), '#D9823A', 3);
  a.line(at(open('-30,-28! 30,-28!')), '#D9823A', 3);
  a.solid(at(rect(-22, -72, 44, 12, 4)), '#B8482F', { ink: 8, shade: 0 });
};
const sleeve = (name, pivot, draw) => ({ name, parent: 'Body', pivot, loose: 0.1, draw });

body('god-water', [
  {
    name: 'Crest',
    parent: 'Body',
    pivot: [-20, -440],
    loose: 0.12,
    draw: a => {
      const crest = S('20,-380! -90,-370 -176,-450 -206,-570 -160,-690 -40,-764 100,-752 206,-684 236,-590! 176,-640 108,-664 40,-640 20,-580 40,-500');
      a.solid(crest, C.sea, { light: [6, 8], bright: C.lit, shade: 0 });
      a.fill(both(crest, S('40,-380! -40,-400 -110,-480 -116,-590 -50,-680 60,-700 180,-660 250,-570! 176,-600 108,-640 40,-620 20,-560 60,-480')), C.deep);
      currents(a, ['-100,-396 -160,-480 -166,-590 -110,-680 -10,-728'], ['-60,-420 -118,-500 -124,-590 -70,-664 20,-690 110,-690']);
      foam(a, [[-92, -738, 18], [-48, -762, 34], [18, -782, 46], [92, -766, 38], [150, -734, 50], [208, -672, 36], [238, -606, 28], [238, -552, 17], [182, -640, 24], [128, -672, 18], [262, -520, 9]]);
    },
  },
  {
    name: 'Train',
    parent: 'Body',
    pivot: [-220, -50],
    loose: 0.2,
    draw: a => {
      const train = S('-100,-92! -180,-92 -270,-84 -336,-140 -330,-226! -404,-216 -450,-130 -412,-30 -310,8 -100,8!');
      a.solid(train, C.sea, { light: [5, 8], bright: C.lit, shade: 0 });
      a.fill(both(train, S('-160,-50! -270,-30 -360,-60 -412,-140! -470,60! -160,60!')), C.deep);
      currents(a, ['-200,-62 -290,-52 -376,-110 -386,-170']);
      foam(a, [[-420, -176, 17], [-404, -214, 26], [-360, -240, 36], [-312, -236, 22], [-292, -206, 11]]);
    },
  },
  sleeve('ArmFar', [60, -350], a => {
    a.solid(S('196,-396 216,-420 240,-416 238,-390 214,-368 194,-372'), C.skin, { ink: 10, shade: [4, 4] });
    const arm = S('30,-388! 110,-392 192,-410! 216,-372! 196,-300 210,-226! 140,-258 90,-310 40,-320!');
    a.solid(arm, mix(C.sea, DUSK, 0.24), { shade: [6, 6] });
    a.fill(both(arm, S('240,-400! 196,-376 176,-300 186,-210! 240,-210!')), C.foam);
  }),
  {
    name: 'Body',
    parent: null,
    pivot: [0, -40],
    draw: a => {
      const gown = S('-52,-396! 66,-396! 84,-330 66,-262 84,-170 150,-80 232,4! 60,14 -120,12 -320,4! -220,-66 -130,-112 -80,-160 -50,-230 -66,-320');
      a.solid(gown, C.sea, { light: [6, 7], bright: C.lit, shade: [16, 8] });
      a.fill(both(gown, S('10,-240! 50,-140 130,-50 240,10! -260,40! -260,-40! -120,-40 0,-90 14,-160')), C.deep);
      currents(a, ['-28,-240 -54,-150 -120,-88 -196,-56'], ['8,-244 -6,-160 -70,-84 -180,-26'], ['46,-240 70,-140 140,-50'], ['24,-236 34,-140 70,-50', C.sea]);
      a.fill(both(gown, S('-20,-400! 50,-400! 30,-350 16,-316!')), C.foam);
      a.line(both(gown, S('-20,-400! 50,-400! 30,-350 16,-316!')), C.deep, 7);
      a.solid(both(gown, S('-90,-284! 0,-268 100,-286! 100,-240! 0,-224 -90,-238!')), C.deep, { ink: 8, shade: 0 });
      a.solid(S('0,-276! 20,-250 18,-232 0,-222 -18,-232 -20,-250'), C.lit, { ink: 7, shade: [4, 4], light: [2, 3] });
      afloat(a, -168, -64, -20);
      foam(a, [[-30, 4, 18], [14, -4, 28], [70, -8, 38], [130, -2, 30], [182, -8, 34], [228, 0, 20]]);
    },
  },
  {
    name: 'Head',
    parent: 'Body',
    pivot: [16, -394],
    draw: a => {
      const hair = S('20,-592 96,-574 130,-510 118,-440! 90,-410 40,-380 -40,-370 -100,-400! -96,-470 -70,-556');
      a.solid(hair, C.deep, { light: [5, 6], bright: C.lit, shade: 0 });
      const face = S('36,-556 98,-532 116,-480 100,-424 52,-394 -4,-410 -36,-456 -30,-520');
      a.solid(face, C.skin, { ink: 10, shade: [8, 9], dark: '#AFCBE6' });
      a.fill(both(face, S('60,-580! 50,-522 14,-496 -50,-470! -60,-580!')), C.deep);
      a.fill(both(face, S('40,-580! 56,-526 90,-508 130,-496! 130,-580!')), C.deep);
      a.line(open('44,-548 36,-524 8,-502 -26,-488'), C.lit, 5);
      for (const [x, r] of [[18, 14], [78, 12]]) {
        a.fill(ellipse(x, -464, r, 18), INK);
        a.fill(ellipse(x + 3, -472, r * 0.42, 6), '#FFFFFF');
        a.fill(ellipse(x - 2, -455, r * 0.5, 5), C.lit);
      }
      a.line(open('-8,-488! 14,-490 38,-476!'), INK, 8);
      a.line(open('100,-486! 82,-490 64,-476!'), INK, 8);
      a.line(open('38,-426 50,-432 62,-426'), C.lip, 7);
      for (const x of [-4, 96]) a.fill(ellipse(x, -436, 11, 7), '#7FB4E8', { op: 0.7 });
      // a crown of three shells
      for (const [x, y, lean] of [[-2, -570, -18], [40, -584, 0], [82, -570, 18]]) a.solid(turned(moved(S('0,0! -22,-26 -14,-48 0,-54 14,-48 22,-26'), x, y + 22), lean, x, y + 22), '#F2B944', { ink: 9, shade: [4, 4], light: [2, 3] });
    },
  },
  lids('Head', () => C.skin, [[18, -464, 16, 20], [78, -464, 14, 20]], { wide: 1, corner: 0.1, middle: 0.6, ink: 7 }),
  sleeve('ArmNear', [-34, -356], a => {
    a.solid(S('-146,-276 -178,-262 -180,-234 -158,-228 -136,-244 -128,-262'), C.skin, { ink: 10, shade: [4, 4] });
    const arm = S('-56,-394! -14,-384 -8,-340! -60,-290 -118,-240! -130,-170 -106,-110! -170,-150 -200,-220 -176,-286! -110,-330');
    a.solid(arm, C.sea, { light: [5, 6], bright: C.lit, shade: [7, 6] });
    a.fill(both(arm, S('-90,-110! -150,-166 -176,-216 -160,-300! -230,-300! -230,-90!')), C.foam);
  }),
], {
  palette: C,
  portrait: ['Crest', 'Head'],
  skins: { frozen: { sea: '#86B4E0', deep: '#5A7EC4', lit: '#E4F6FF', skin: '#F2FAFF', frozen: true } },
  motions: {
    idle: { time: 2.6, loop: true, poses: { 0: { Crest: -3, Train: -4, ArmNear: 3 }, 0.5: { Crest: 4, Train: 7, ArmNear: -5, ArmFar: 7, Head: -3, swell: 0.025 } } },
    run: {
      time: 1,
      loop: true,
      poses: { 0: { Body: 5, Crest: -7, Train: 8, ArmNear: 16, ArmFar: 12, swell: -0.02 }, 0.5: { Body: 8, Crest: 3, Train: -3, ArmNear: 26, ArmFar: 22, lift: 14, swell: 0.03 } },
    },
    attack1: {
      time: 0.7,
      poses: { 0: {}, 0.3: { Body: -7, Crest: -12, ArmNear: -22, ArmFar: -48, Head: -6 }, 0.5: { Body: 9, Crest: 16, ArmNear: -64, ArmFar: 22, Head: 4, Train: -8 }, 1: {} },
    },
    attack2: {
      time: 1.1,
      poses: {
        0: {},
        0.45: { Body: -9, Crest: -22, Train: 14, ArmNear: 60, ArmFar: -62, Head: -10, swell: 0.12 },
        0.64: { Body: 15, Crest: 30, Train: -12, ArmNear: -40, ArmFar: 30, Head: 6, swell: -0.12 },
        1: {},
      },
    },
    hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -7, Crest: 10, Head: -10, ArmNear: 16, ArmFar: -18 }, 1: {} } },
    stun: { time: 1.4, loop: true, poses: { 0: { Crest: 12, Head: 12, ArmNear: -14, ArmFar: 34 }, 0.5: { Crest: 18, Head: -10, ArmNear: -8, ArmFar: 40, swell: -0.04 } } },
    fall: { time: 1, poses: { 0: { Body: -6, Crest: -10 }, 0.5: { Body: 4, Crest: 20, Head: 16, swell: -0.2 }, 1: { Crest: 36, Train: -14, Head: 24, ArmNear: 20, ArmFar: 60, swell: -0.78 } } },
  },
});
