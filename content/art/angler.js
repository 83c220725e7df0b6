// The cat that fishes along with anglers: Smudge's body, a straw hat, a rod of its own and what one does with that.
const { body, bodyCalled, S, open, circle, ellipse, moved } = require('art')(module);
const { K } = require('./bodies.js');
require('./pets.js');

const cat = bodyCalled('smudge');
const lying = { Rod: -6 };

body('angler', [
  ...cat.parts.filter(one => !['Scarf', 'Crown'].includes(one.name)),
  { name: 'Hat', parent: 'Head', pivot: [26, -222], draw: a => {
    a.solid(ellipse(26, -220, 92, 22), '#E3C27A', { ink: 10, shade: [4, 4] });
    a.solid(S('-26,-224! -10,-262 26,-272 62,-262 78,-224!'), '#F0D698', { ink: 10, shade: [5, 5], light: [3, 4] });
    a.line(open('-20,-236 26,-230 72,-236'), K.red, 9);
  } },
  { name: 'Rod', parent: 'Body', pivot: [34, -50], loose: 0.15, draw: a => {
    a.line(open('206,-196 224,-120 218,-6'), '#FFFFFF', 3, { op: 0.8 });
    a.solid(S('18,-44! 24,-56! 208,-200! 210,-194! 30,-40!'), '#C88A4C', { ink: 7 });
    a.solid(moved(circle(0, 0, 11), 218, -2), K.red, { ink: 7 });
    a.solid(S('30,-62! 52,-66 56,-46 36,-40!'), '#55508E', { ink: 9, shade: [4, 3] });
  } },
], {
  motions: {
    ...cat.motions,
    fishing_start: { time: 0.9, poses: { 0: { Rod: -10 }, 0.35: { Rod: -70, Body: -8, Head: -6 }, 0.6: { Rod: 14, Body: 6 }, 1: lying } },
    fishing_loop: { time: 2.6, loop: true, poses: { 0: { ...lying, Tail: -8 }, 0.5: { Rod: -3, Head: 4, Tail: 12, EarNear: -6, swell: 0.025 } } },
    fishing_loop_tap: { time: 0.5, loop: true, poses: { 0: { Rod: 8, Head: 6, Tail: -12 }, 0.5: { Rod: 15, Body: -5, Head: 8, Tail: 14, EarNear: -12, EarFar: -10 } } },
    fishing_catch: { time: 1.6, poses: { 0: { Rod: 15 }, 0.15: { Rod: -58, Body: -10, lift: 34, Tail: 20 }, 0.3: { Rod: -50, swell: -0.08 }, 0.5: { Rod: -54, lift: 26, Tail: -20 }, 0.65: { Rod: -50, swell: -0.06 }, 1: lying } },
    fishing_lost: { time: 1.6, poses: { 0: { Rod: 15 }, 0.2: { Rod: 20, Head: 16, EarNear: -20, EarFar: -16, swell: -0.06 }, 0.8: { Rod: 18, Head: 18, EarNear: -20, EarFar: -16, Tail: 10, swell: -0.06 }, 1: lying } },
  },
  palette: cat.palette,
});
