// Draws content/art/NAME.js into build/art/NAME/, when it or what it uses has changed.
const { fork } = require('child_process');
const crypto = require('crypto');
const fs = require('fs');

const read = file => fs.readFileSync(file, 'utf8');
const scriptsIn = folder => fs.readdirSync(folder).filter(file => file.endsWith('.js'));
const tools = scriptsIn(__dirname).map(file => read(`${__dirname}/${file}`));

function withWhatItUses(file, found = new Set()) {
  if (found.has(file)) return found;
  found.add(file);
  for (const [, used] of read('content/art/' + file).matchAll(/require\(['"]\.\/([\w-]+)/g)) withWhatItUses(used + '.js', found);
  return found;
}

// In a process of its own, so that no file's random numbers depend on what else is drawn.
function draw(file) {
  const target = 'build/art/' + file.slice(0, -3),
    note = target + '/drawn-from',
    sources = [...withWhatItUses(file)].map(used => read('content/art/' + used)),
    sum = crypto.createHash('sha1').update([...tools, ...sources].join()).digest('hex');
  if (fs.existsSync(note) && read(note) === sum) return;
  fs.rmSync(target, { recursive: true, force: true });
  fs.mkdirSync(target, { recursive: true });
  fork(__dirname + '/write.js', ['content/art/' + file, target]).on('exit', code => {
    if (code === 0) fs.writeFileSync(note, sum);
    else process.exitCode = 1;
  });
}

scriptsIn('content/art').forEach(draw);
