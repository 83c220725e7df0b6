// What gifts come in, and the light behind them.
const { pic, S, open, circle, ellipse, rect, plate, turned, COLOR: c } = require('art')(module);

pic('rays', [256, 256], null, a => {
  const light = { rad: [128, 128, 127], stops: [[0, '#FFFFFF', 0.9], [0.45, '#FFFFFF', 0.45], [1, '#FFFFFF', 0]] };
  for (let i = 0; i < 14; i++) {
    const half = i % 2 ? 8 : 17;
    a.fill(turned(S(`128,128! ${128 - half},1! ${128 + half},1!`), (i * 360) / 14, 128, 128), light);
  }
});
pic('halo', [128, 128], null, a => a.fill(circle(64, 64, 64), { rad: [64, 64, 64], stops: [[0, '#FFFFFF', 1], [0.4, '#FFFFFF', 0.5], [1, '#FFFFFF', 0]] }));
const lacquer = '#B8302A';
function chestBody(a) {
  for (const x of [64, 296]) a.solid(rect(x, 352, 60, 32, 10), '#6E2230', { shade: [5, 5] });
  a.solid(rect(44, 220, 332, 144, 16), lacquer, { shade: [16, 14], light: [5, 6] });
  for (const x of [84, 308]) a.solid(rect(x, 220, 28, 144), c.gold, { ink: 6, shade: [6, 0], light: [3, 0] });
  a.solid(plate(170, 226, 80, 78, 14), c.gold, { ink: 7, shade: [5, 6], light: [3, 4] });
  a.fill(circle(210, 256, 11), c.ink);
  a.fill(S('206,258! 214,258! 219,286! 201,286!'), c.ink);
}
pic('chest-closed', [420, 400], null, a => {
  chestBody(a);
  a.solid(S('34,226! 40,150 92,104! 328,104! 380,150 386,226!'), '#D1432E', { shade: [16, 12], light: [6, 8] });
  for (const x of [84, 308]) a.solid(rect(x, 104, 28, 122), c.gold, { ink: 6, shade: [6, 0], light: [3, 0] });
  a.solid(rect(30, 208, 360, 24, 10), c.gold, { ink: 7, shade: [4, 7], light: [2, 4] });
  a.solid(turned(rect(184, 122, 52, 124, 4), 4, 210, 180), c.paperLit, { ink: 6, shade: [6, 4] });
  a.line(circle(212, 156, 14), c.vermilion, 6);
  a.line(open('210,184! 206,204 209,228!'), c.ink, 6);
});
pic('chest-open', [420, 400], null, a => {
  a.solid(S('58,196! 34,70 78,24! 342,24! 386,70 362,196!'), '#D1432E', { shade: [14, 10], light: [6, 8] });
  a.solid(S('80,190! 62,80 92,48! 328,48! 358,80 340,190!'), '#6E2230', { ink: 6, shade: 0 });
  a.fill(S('80,190! 62,80 92,48! 328,48! 358,80 340,190!'), { lin: [0, 50, 0, 190], stops: [[0, c.gold, 0], [1, '#FFE9A8', 0.95]] });
  a.solid(S('44,224! 62,186! 358,186! 376,224!'), '#FFF3C4', { shade: 0 });
  chestBody(a);
  a.solid(rect(30, 212, 360, 20, 9), c.gold, { ink: 7, shade: [4, 6], light: [2, 4] });
});
pic('wish-lantern', [320, 440], null, a => {
  for (const x of [146, 160, 174]) a.solid(S(`${x - 4},356! ${x + 4},356! ${x * 1.3 - 42},428! ${x * 1.3 - 54},428!`), c.vermilion, { ink: 5, shade: [3, 0] });
  a.line(circle(160, 34, 20), c.ink, 15);
  a.line(circle(160, 34, 20), c.gold, 6);
  const paperShade = ellipse(160, 200, 146, 138);
  a.under(paperShade);
  a.fill(paperShade, { rad: [150, 195, 160], stops: [[0, '#FFFFF4'], [0.55, '#FFEFC4'], [1, '#E9B872']] });
  for (const width of [56, 108]) a.line(ellipse(160, 200, width, 138), '#B9854A', 4, { op: 0.55 });
  for (const y of [50, 322]) a.solid(rect(100, y, 120, 34, 10), '#6E2230', { ink: 8, shade: [6, 6], light: [3, 4] });
});
