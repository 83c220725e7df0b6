// The lantern that the player carries into town: the game's own mark.
const { pic, S, open, rect, circle, both, cut, moved, COLOR } = require('art')(module);

const cap = '#5B3A66',
  rib = '#B5502E',
  brush = '#7E2A26';

pic('lantern-lit', [300, 440], null, a => {
  a.line(open('150,14! 150,60!'), COLOR.ink, 9);
  a.line(circle(150, 18, 12), COLOR.gold, 7);
  const paper = S('98,84! 202,84! 254,126 278,200 254,274 202,316! 98,316! 46,274 22,200 46,126');
  a.under(paper, 13);
  a.fill(paper, {
    rad: [150, 206, 136],
    stops: [
      [0, '#FFFBE6'],
      [0.4, '#FFDC7E'],
      [1, '#EE7A36'],
    ],
  });
  a.fill(cut(paper, moved(paper, -13, -6)), '#B5412F', { op: 0.45 });
  for (const y of [118, 159, 200, 241, 282]) {
    const { left, right } = both(paper, rect(0, y - 1, 300, 2)).bounds;
    a.line(open(`${left + 5},${y} 150,${y + 12} ${right - 5},${y}`), rib, 5);
  }
  a.fill(S('72,104! 100,92! 70,150 64,200 70,254 96,308! 74,298! 46,256 36,200 46,146'), '#FFF6D8', { op: 0.5 });
  // brushed on in one go: a ring and a flame
  a.line(open('176,146 206,174 212,212 188,248 150,260 110,246 90,210 98,170 130,146'), brush, 14);
  a.fill(S('150,128! 178,178 182,208 166,232 150,236 132,232 118,210 124,186 140,172 142,148'), brush);
  a.fill(S('152,184! 164,206 162,220 150,226 138,220 138,206'), '#FFE08A');
  a.solid(rect(84, 60, 132, 34, 12), cap, { ink: 11, light: [4, 5], shade: [8, 8] });
  a.solid(rect(84, 306, 132, 34, 12), cap, { ink: 11, light: [4, 5], shade: [8, 8] });
  a.solid(circle(150, 354, 13), COLOR.gold, { ink: 9, shade: [5, 5] });
  a.solid(S('138,368! 162,368! 172,426! 160,418! 150,432! 140,418! 128,426!'), COLOR.vermilion, { ink: 9, light: [3, 0], shade: [6, 0] });
});
