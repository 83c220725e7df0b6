// What weapons throw and ultimate skills call up, and the arrow of their texts.
const { pic, piece, S, open, circle, ellipse, rect, turned } = require('art')(module);

// In texts, before the value of the next level
for (const name of ['emoji_arrow_0', 'sprite_0'])
  pic(name, [36, 40], null, a => a.solid(S('5,16! 17,16! 17,8! 32,21! 17,34! 17,26! 5,26!'), '#6CC264', { ink: 4, shade: 0 }));

// --- What flies does so to the right.
piece('pebble', a => a.solid(S('-22,-4 -10,-19 14,-17 24,2 10,18 -14,16'), '#A9A3B8', { ink: 6, shade: [5, 5], light: [2, 3] }));
piece('boulder', a => {
  a.solid(S('-62,-14! -36,-56! 18,-62! 60,-26! 58,28! 20,60! -38,52!'), '#A87242', { ink: 8, shade: [12, 12], light: [4, 5] });
  a.line(rect(-24, -24, 48, 48, 6), '#FFD98A', 6);
  a.line(open('-12,10! -12,-6! -12,10! 0,10! 0,-13! 0,10! 12,10! 12,-6!'), '#FFD98A', 5);
});
piece('icicle', a => {
  a.solid(S('62,0! -10,-15! -44,-10! -34,0! -44,10! -10,15!'), '#BFE6FF', { ink: 6, shade: [2, 6], dark: '#6AB4FF' });
  a.line(open('-20,-5! 36,-2!'), '#FFFFFF', 4);
});
piece('crane', a => {
  const paper = { ink: 6, shade: [3, 4], dark: '#E8B8C4' };
  a.solid(S('-4,0! 18,-50! 22,2!'), '#F2D2D8', paper);
  a.solid(S('-58,-18! -14,2! 22,0! 42,-26! 60,-14! 46,-14! 26,18! -12,20!'), '#FFF6E0', paper);
  a.solid(S('-16,6! -26,-54! 16,6!'), '#FFF6E0', paper);
  a.fill(S('42,-26! 60,-14! 46,-14!'), '#D13822');
});
piece('koi', a => {
  a.solid(S('-40,0! -86,-30! -74,0! -86,30!'), '#FF9A5A', { ink: 6, shade: [3, 3] });
  a.solid(S('10,-16! -8,-44! 30,-20!'), '#FF9A5A', { ink: 5, shade: 0 });
  a.solid(S('10,16! -8,44! 30,20!'), '#FF9A5A', { ink: 5, shade: 0 });
  a.solid(S('70,0 44,-22 -6,-20 -54,0! -6,20 44,22'), '#FFF6E0', { ink: 7, shade: [3, 6], dark: '#CFC8E8' });
  a.fill(ellipse(22, -4, 18, 12), '#E9552F');
  a.fill(ellipse(-16, 4, 13, 8), '#E9552F');
  for (const y of [-11, 11]) a.fill(circle(52, y, 4), '#1E1729');
});
piece('plume', a => {
  a.solid(S('70,0! 30,-26 -30,-22 -76,-30! -52,-8! -92,0! -52,8! -76,30! -30,22 30,26'), '#E9552F', { ink: 6, shade: [2, 6] });
  a.fill(S('56,0! 24,-15 -40,0! 24,15'), '#FFB83C');
  a.fill(ellipse(24, 0, 14, 7), '#FFFDF0');
});
piece('pearl', a => {
  a.solid(circle(0, 0, 38), '#9ED2FF', { ink: 7, shade: [8, 8], dark: '#3B8FE8', light: [4, 5] });
  a.fill(ellipse(-12, -14, 11, 8), '#FFFFFF');
});
piece('sky-lantern', a => {
  a.solid(S('-34,52! -54,-10 -44,-56 0,-72 44,-56 54,-10 34,52!'), '#FF8A3C', { ink: 7, shade: [8, 2], dark: '#D13822' });
  a.fill(S('-22,46! -30,0 0,-36 30,0 22,46!'), '#FFE9A0');
  a.solid(rect(-36, 48, 72, 12, 4), '#7A2A22', { ink: 5, shade: 0 });
});

// --- What stands has its pivot on the ground.
piece('bamboo-shoot', a => {
  a.solid(S('-15,0! -13,-150! 13,-190! 15,0!'), '#6CC264', { ink: 7, shade: [7, 0], light: [3, 0] });
  for (const y of [-44, -92, -136]) a.line(open(`-15,${y} 0,${y + 4} 15,${y}`), '#1E1729', 5);
  a.solid(S('12,-92! 40,-124 66,-122! 44,-100'), '#8FD67A', { ink: 5, shade: 0 });
});

// --- White, to be coloured
piece('rune-ring', a => {
  a.fill(circle(0, 0, 250), { rad: [0, 0, 250], stops: [[0, '#FFFFFF', 0], [0.7, '#FFFFFF', 0.1], [1, '#FFFFFF', 0.36]] });
  for (const [radius, width] of [[250, 9], [232, 3], [178, 5], [92, 3]]) a.line(circle(0, 0, radius), '#FFFFFF', width);
  for (let i = 0; i < 16; i++) {
    const marks = ['-12,-218! 12,-218! 0,-218! 0,-192! -10,-198!', '-10,-192! -10,-216! 10,-204! 10,-192!', '-12,-205 0,-218 12,-205 0,-192'];
    a.line(turned(open(marks[i % 3]), i * 22.5, 0, 0), '#FFFFFF', 5);
  }
  for (let i = 0; i < 8; i++) a.line(turned(S('0,-92! -34,-130 0,-176! 34,-130'), i * 45, 0, 0), '#FFFFFF', 4);
});
// From the inner arc of a fan, below, to the outer one
pic('fan-edge', [128, 128], null, a =>
  a.fill(rect(0, 0, 128, 128), { lin: [0, 128, 0, 0], stops: [[0, '#FFFFFF', 0], [0.75, '#FFFFFF', 0.6], [0.93, '#FFFFFF', 1], [1, '#FFFFFF', 0]] }));
// It is repeated along a beam.
pic('torrent', [256, 128], null, a => {
  a.fill(rect(0, 0, 256, 128), { lin: [0, 0, 0, 128], stops: [[0, '#3B8FE8', 0], [0.16, '#3B8FE8', 0.85], [0.5, '#E4F4FF', 1], [0.84, '#3B8FE8', 0.85], [1, '#3B8FE8', 0]] });
  for (const [x, y] of [[8, 30], [130, 42], [60, 88], [150, 100]]) a.line(open(`${x},${y} ${x + 46},${y - 5} ${x + 94},${y}`), '#FFFFFF', 5, { op: 0.85 });
});
