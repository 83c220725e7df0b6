// Portraits of the monsters who speak in the tutorial.
const { piece, bodyCalled } = require('art')(module);
require('./blot.js');
require('./bodies.js');

const portrait = (name, body, frame, pixels) =>
  piece(name, a => bodyCalled(body).parts.filter(part => part.draw && !part.blinks).forEach(part => part.draw(a)), { frame, pixels });

portrait('tutorial-blot', 'blot', [-130, -240, 280, 280], 0.8);
portrait('tutorial-crab', 'lampback', [-90, -370, 380, 380], 0.6);
