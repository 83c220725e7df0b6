// Who lives where: Crumple in the snow, the Brushtail in the dunes, the Stray Parasol above the clouds, and the Stub on
// the stairs of the tower and wherever it is night.
const { body, lids, S, open, polygon, circle, ellipse, rect, both, cut, moved, turned, mix, INK, DUSK } = require('art')(module);
const near = color => color,
  far = color => mix(color, DUSK, 0.26);

// Round eyes under a frown: [x, half the width, half the height]
const eyes = (a, y, spots, color = '#FFFFFF') => {
  spots.forEach(([x, rx, ry], i) => {
    a.solid(ellipse(x, y, rx, ry), color, { ink: 8, shade: [4, 4], dark: '#CFC8E8' });
    a.fill(ellipse(x + rx * 0.34, y + 3, rx * 0.48, ry * 0.56), INK);
    a.fill(circle(x + rx * 0.46, y - 4, rx * 0.2), '#FFFFFF');
    a.line(i ? open(`${x - rx - 2},${y - ry + 2} ${x + 2},${y - ry - 12} ${x + rx + 4},${y - ry - 8}`) : open(`${x - rx - 6},${y - ry - 8} ${x - 2},${y - ry - 12} ${x + rx},${y - ry + 2}`), INK, 8);
  });
};
const closed = (parent, y, spots, color) => lids(parent, color, spots.map(([x, rx, ry]) => [x, y, rx + 1, ry + 1]));
const fang = (a, x, y) => {
  a.fill(S(`${x - 22},${y}! ${x},${y + 5} ${x + 22},${y}! ${x + 16},${y + 18} ${x},${y + 24} ${x - 14},${y + 16}`), INK);
  a.fill(polygon(`${x - 12},${y + 2} ${x - 1},${y + 4} ${x - 7},${y + 14}`), '#FFFFFF');
};

/* Crumple, a sheet that was thrown away and has rolled ever since */
{
  const C = { page: '#F4F8FF', lit: '#FFFFFF', mid: '#D2E0F4', fold: '#A8BEE0', word: '#5A78C8' };
  const look = [[8, 20, 24], [64, 17, 22]];
  const ball = polygon('-94,-66 -108,-112 -82,-148 -84,-178 -44,-184 -8,-206 32,-190 72,-198 92,-160 116,-118 98,-70 94,-36 56,-20 10,-6 -40,-16 -76,-32');
  body('crumple', [
    { name: 'FootFar', parent: 'Body', pivot: [42, -24], draw: a => a.solid(polygon('20,-28 66,-30 78,0 24,2'), far(C.mid), { shade: 0 }) },
    {
      name: 'Ball',
      parent: 'Body',
      pivot: [4, -108],
      draw: a => {
        a.under(ball);
        a.fill(ball, C.page);
        for (const [points, color] of [
          ['-94,-66 -108,-112 -40,-110 -30,-60', C.mid], ['-82,-148 -84,-178 -44,-184 -20,-150', C.lit], ['-108,-112 -82,-148 -20,-150 -40,-110', C.page],
          ['-8,-206 32,-190 30,-150 -20,-150', C.mid], ['32,-190 72,-198 92,-160 30,-150', C.lit], ['92,-160 116,-118 60,-112 30,-150', C.mid],
          ['116,-118 98,-70 94,-36 56,-20 50,-66 60,-112', C.fold], ['-76,-32 -94,-66 -30,-60 -40,-16', C.fold], ['-40,-16 -30,-60 50,-66 56,-20 10,-6', C.mid],
        ]) a.fill(polygon(points), color);
        for (const line of ['-84,-128! -52,-142!', '-80,-112! -48,-122!', '46,-178! 72,-186!', '44,-166! 78,-174!', '-70,-44! -44,-48!']) a.line(open(line), C.word, 5);
      },
    },
    {
      name: 'Face',
      parent: 'Body',
      pivot: [34, -100],
      draw: a => {
        eyes(a, -108, look);
        fang(a, 36, -66);
      },
    },
    closed('Face', -108, look, () => C.page),
    { name: 'FootNear', parent: 'Body', pivot: [-26, -22], draw: a => a.solid(polygon('-54,-26 -6,-28 8,2 -52,2'), C.mid, { shade: [4, 6], light: [3, 3] }) },
    { name: 'Body', parent: null, pivot: [0, -16] },
  ], {
    palette: C,
    portrait: ['Ball', 'Face'],
    motions: {
      idle: { time: 1.1, loop: true, poses: { 0: { Ball: -3 }, 0.5: { Ball: 4, Face: 2, swell: 0.03 } } },
      run: { time: 0.5, loop: true, poses: { 0: { Ball: -12, Face: -4, FootNear: -26, FootFar: 24, swell: -0.06 }, 0.5: { Ball: 16, Face: 5, FootNear: 24, FootFar: -22, lift: 34, swell: 0.04 } } },
      // Once around, into whoever stands there
      attack1: { time: 0.6, poses: { 0: {}, 0.25: { Body: -14, swell: -0.1 }, 0.55: { Ball: 170, Face: 14, FootNear: 40, FootFar: 40, Body: 12, lift: 54 }, 0.75: { Ball: 180, swell: -0.12 }, 1: {} } },
      hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -14, Ball: -20, swell: -0.14 }, 1: {} } },
      stun: { time: 1.1, loop: true, poses: { 0: { Ball: 14, Face: -8 }, 0.5: { Ball: -14, Face: 8, swell: -0.04 } } },
      fall: { time: 0.5, poses: { 0: { swell: 0.08 }, 1: { Ball: 40, Face: 10, swell: -0.62 } } },
    },
  });
}

/* Brushtail, who signs whatever it stings */
{
  const C = { shell: '#D87A3A', lit: '#FFC07A', deep: '#9C4A2A', belly: '#F7D9A0', hair: '#3A2E5C', wood: '#F2CE8A' };
  const look = [[72, 18, 21], [116, 16, 19]];
  const lit = shade => ({ light: [4, 5], bright: shade(C.lit), shade: [6, 6], dark: shade(C.deep) });
  const claw = (name, x, y, shade) => ({
    name,
    parent: 'Body',
    pivot: [x, y],
    draw: a => {
      a.solid(moved(S('-10,-16! 40,-26 66,-8! 54,14 0,14!'), x, y), shade(C.shell), { shade: 0 });
      a.solid(moved(S('46,-16! 52,-52 90,-74 124,-62! 98,-44 94,-28! 120,-34 136,-16! 118,12 74,18 48,10'), x, y), shade(C.shell), lit(shade));
    },
  });
  const leg = (name, x, shade) => ({ name, parent: 'Body', pivot: [x, -44], draw: a => a.solid(moved(S('-12,-52! 12,-56 30,-30 38,2! 22,2! 8,-22 -14,-32!'), x, 0), shade(C.shell), { shade: 0, light: [3, 3], bright: shade(C.lit) }) });
  body('brushtail', [
    claw('ClawFar', 104, -60, far),
    leg('LegFar1', -30, far),
    leg('LegFar2', 40, far),
    {
      name: 'Body',
      parent: null,
      pivot: [0, -40],
      draw: a => {
        const shell = S('-110,-56 -92,-98 -20,-108 40,-140 110,-146 148,-112 144,-64 112,-34 20,-24 -80,-28');
        a.solid(shell, C.shell, lit(near));
        a.fill(both(shell, S('-120,-44! -20,-40 80,-44 160,-56! 150,0! -120,0!')), C.belly);
        for (const x of [-62, -22, 18]) a.line(open(`${x},-104 ${x + 10},-78 ${x + 2},-50`), C.deep, 6);
        eyes(a, -108, look);
        fang(a, 100, -78);
      },
    },
    {
      name: 'Tail',
      parent: 'Body',
      pivot: [-86, -70],
      loose: 0.15,
      draw: a => {
        for (const [x, y, r] of [[-112, -84, 27], [-138, -122, 25], [-142, -166, 23], [-122, -204, 21]]) a.solid(circle(x, y, r), C.shell, lit(near));
      },
    },
    {
      name: 'Brush',
      parent: 'Tail',
      pivot: [-114, -212],
      loose: 0.35,
      draw: a => {
        a.solid(turned(rect(-134, -262, 36, 62, 9), 34, -116, -212), C.wood, { ink: 11, light: [3, 3], shade: [6, 4] });
        const tuft = S('-104,-268! -62,-282 -18,-262 14,-204! -14,-218 -46,-214 -78,-226!');
        a.solid(tuft, C.belly, { light: [3, 4], shade: 0 });
        a.fill(both(tuft, S('-44,-300! -50,-260 -30,-240 -40,-190! 40,-180! 40,-300!')), C.hair);
        a.fill(S('12,-196! 22,-178 14,-168 4,-176'), C.hair);
      },
    },
    closed('Body', -108, look, () => C.shell),
    leg('LegNear1', -56, near),
    leg('LegNear2', 8, near),
    claw('ClawNear', 50, -24, near),
  ], {
    palette: C,
    portrait: ['Tail', 'Brush', 'Body'],
    motions: {
      idle: { time: 1.4, loop: true, poses: { 0: { Brush: -5 }, 0.5: { Tail: 5, Brush: 8, ClawNear: -8, ClawFar: 6 } } },
      run: {
        time: 0.4,
        loop: true,
        poses: { 0: { LegNear1: 24, LegNear2: -24, LegFar1: -20, LegFar2: 22, Tail: -4, ClawNear: -6 }, 0.5: { LegNear1: -24, LegNear2: 24, LegFar1: 22, LegFar2: -20, Tail: 5, Brush: 8, ClawNear: 6, lift: 6 } },
      },
      attack1: { time: 0.6, poses: { 0: {}, 0.35: { Tail: -22, Brush: -20, ClawNear: -26, Body: -6 }, 0.55: { Tail: 62, Brush: 8, ClawNear: 10, Body: 7 }, 1: {} } },
      hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -10, Tail: -18, Brush: -16, ClawNear: 18 }, 1: {} } },
      stun: { time: 1.1, loop: true, poses: { 0: { Tail: -20, Brush: 30, ClawNear: 20, ClawFar: 16 }, 0.5: { Tail: -28, Brush: -10, ClawNear: 24, ClawFar: 20 } } },
      fall: { time: 0.5, poses: { 0: { Tail: -10 }, 1: { Tail: -74, Brush: -30, LegNear1: 50, LegNear2: -50, LegFar1: 44, LegFar2: -44, ClawNear: 26, ClawFar: 24, lift: -22 } } },
    },
  });
}

/* The Stray Parasol: left on a bench in the rain, it went up with the next gust */
{
  const C = { paper: '#A85AC8', lit: '#E8B4F4', deep: '#70389A', rim: '#FFE3B0', bamboo: '#E8C880', eye: '#FFD75A' };
  const canopy = S('0,-292! 62,-284 128,-236 154,-154! 128,-168 104,-150! 78,-166 52,-146! 26,-162 0,-144! -26,-162 -52,-146! -78,-166 -104,-150! -128,-168 -154,-154! -128,-236 -62,-284');
  body('parasol', [
    {
      name: 'Stick',
      parent: 'Body',
      pivot: [0, -160],
      loose: 0.35,
      draw: a => {
        a.line(open('0,-170! 0,-36 14,-10 38,-14 40,-34'), INK, 26);
        a.line(open('0,-170! 0,-36 14,-10 38,-14 40,-34'), C.bamboo, 13);
        for (const y of [-122, -84]) a.line(open(`-6,${y}! 6,${y}!`), mix(C.bamboo, INK, 0.4), 4);
      },
    },
    {
      name: 'Tassel',
      parent: 'Body',
      pivot: [-104, -152],
      loose: 1,
      draw: a => {
        a.line(open('-104,-152! -106,-126!'), INK, 8);
        a.solid(S('-118,-128! -94,-128! -88,-84! -106,-92! -124,-82!'), C.rim, { ink: 9, shade: [4, 4] });
      },
    },
    {
      name: 'Body',
      parent: null,
      pivot: [0, -200],
      draw: a => {
        a.solid(rect(-10, -318, 20, 34, 6), C.bamboo, { ink: 11, shade: [4, 4] });
        a.under(canopy);
        a.fill(canopy, C.paper);
        a.fill(cut(canopy, moved(canopy, -16, -8)), C.deep);
        a.fill(both(cut(canopy, moved(canopy, 7, 9)), rect(-160, -300, 200, 120)), C.lit);
        for (const x of [-104, -52, 52, 104]) a.line(open(`0,-286 ${x * 0.7},-240 ${x},-156`), C.deep, 5);
        a.fill(both(canopy, S('-170,-196! -100,-184 0,-178 100,-184 170,-196! 170,-176! 100,-164 0,-158 -100,-164 -170,-176!')), C.rim);
      },
    },
    {
      name: 'Face',
      parent: 'Body',
      pivot: [16, -220],
      draw: a => {
        // one eye, which sees enough
        a.solid(ellipse(18, -222, 38, 33), '#FFFFFF', { ink: 9, shade: [6, 6], dark: '#D8C8EC' });
        a.fill(circle(26, -219, 20), C.eye);
        a.fill(ellipse(28, -218, 10, 15), INK);
        a.fill(circle(34, -227, 6), '#FFFFFF');
        a.line(open('-34,-258! 14,-264 56,-244!'), INK, 11);
      },
    },
    lids('Face', () => C.paper, [[18, -222, 39, 34]]),
  ], {
    palette: C,
    portrait: ['Body', 'Face'],
    motions: {
      idle: { time: 1.8, loop: true, poses: { 0: { Body: -4 }, 0.5: { Body: 4, Stick: -6, lift: 26 } } },
      run: { time: 0.9, loop: true, poses: { 0: { Body: 12, Stick: 10, swell: -0.05 }, 0.45: { Body: 16, Stick: 22, lift: 34, swell: 0.06 } } },
      // It closes, and opens in somebody's face.
      attack1: { time: 0.6, poses: { 0: {}, 0.35: { Body: -30, Stick: 16, lift: 30, swell: 0.2 }, 0.55: { Body: 48, Stick: -20, swell: -0.16 }, 1: {} } },
      hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -20, Stick: 24, Face: 6 }, 1: {} } },
      stun: { time: 1, loop: true, poses: { 0: { Body: 20, Face: 10 }, 0.5: { Body: -20, Face: -10, lift: -10 } } },
      fall: { time: 0.6, poses: { 0: { Body: -10 }, 1: { Body: 142, Stick: 16, Face: -10, lift: -110 } } },
    },
  });
}

/* Stub, what is left of a candle, and it blames everybody */
{
  const C = { wax: '#F0D088', lit: '#FFF3C8', deep: '#C8924A', brass: '#B87A34', brassLit: '#F2C96A', flame: ['#FFFDE6', '#FFD25A', '#F0702F'] };
  const look = [[-2, 18, 22], [48, 15, 20]];
  const shoe = (name, x, shade) => ({ name, parent: 'Body', pivot: [x, -24], draw: a => a.solid(moved(S('-22,-28! 16,-28! 36,-12 32,2! -24,2!'), x, 0), shade(C.deep), { shade: 0, light: [3, 3], bright: shade(C.lit) }) });
  body('stub', [
    {
      name: 'Flame',
      parent: 'Body',
      pivot: [2, -206],
      loose: 0.6,
      draw: a => {
        const flame = S('2,-198! -34,-222 -32,-262 -4,-290 -8,-322! 30,-294 42,-252 30,-216');
        a.under(flame, 11);
        a.fill(flame, { rad: [4, -232, 70], stops: C.flame.map((color, i) => [i / 2, color]) });
      },
    },
    shoe('FootFar', 36, far),
    {
      name: 'Body',
      parent: null,
      pivot: [0, -20],
      draw: a => {
        a.line(open('2,-180! 2,-212!'), INK, 9);
        const wax = S('-62,-186! -30,-200 40,-196 66,-184! 70,-120 76,-44! -70,-44! -68,-120');
        a.solid(wax, C.wax, { light: [5, 6], bright: C.lit, shade: [13, 6], dark: C.deep });
        a.solid(S('-66,-190! -20,-206 40,-202 70,-188! 74,-152 62,-132 50,-150 44,-172 20,-170 12,-154 0,-164 -14,-170 -26,-130 -40,-116 -50,-134 -52,-160 -66,-158'), C.lit, { ink: 7, shade: [4, 5], dark: C.wax });
        // the holder, with its ring
        a.line(circle(-98, -50, 22), INK, 22);
        a.line(circle(-98, -50, 22), C.brass, 10);
        a.solid(S('-92,-62! 96,-62! 84,-26 60,-14! -58,-14! -82,-26'), C.brass, { light: [4, 5], bright: C.brassLit, shade: [9, 6] });
      },
    },
    {
      name: 'Face',
      parent: 'Body',
      pivot: [24, -106],
      draw: a => {
        eyes(a, -114, look);
        fang(a, 24, -82);
      },
    },
    closed('Face', -114, look, () => C.wax),
    shoe('FootNear', -28, near),
  ], {
    palette: C,
    portrait: ['Flame', 'Body', 'Face'],
    motions: {
      idle: { time: 1.3, loop: true, poses: { 0: { Flame: -6 }, 0.5: { Flame: 8, Face: 2, swell: 0.025 } } },
      run: { time: 0.44, loop: true, poses: { 0: { Body: -7, Flame: -18, FootNear: -34, FootFar: 30 }, 0.25: { lift: 14 }, 0.5: { Body: 7, Flame: -26, FootNear: 34, FootFar: -30 }, 0.75: { lift: 14 } } },
      attack1: { time: 0.6, poses: { 0: {}, 0.35: { Body: -16, Flame: 24, swell: -0.1 }, 0.55: { Body: 34, Flame: 10, lift: 16, swell: 0.08 }, 1: {} } },
      hurt: { time: 0.24, poses: { 0: {}, 0.3: { Body: -14, Flame: 34, Face: -4 }, 1: {} } },
      stun: { time: 1.1, loop: true, poses: { 0: { Body: 7, Flame: 34, Face: -6 }, 0.5: { Body: -7, Flame: -34, Face: 6 } } },
      fall: { time: 0.55, poses: { 0: { Flame: 20 }, 1: { Flame: 80, Face: 6, swell: -0.7 } } },
    },
  });
}
