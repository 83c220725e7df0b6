const { pic, S } = require('art')(module);

// In texts, before the value of the next level
for (const name of ['emoji_arrow_0', 'sprite_0'])
  pic(name, [36, 40], null, a => a.solid(S('5,16! 17,16! 17,8! 32,21! 17,34! 17,26! 5,26!'), '#6CC264', { ink: 4, shade: 0 }));
