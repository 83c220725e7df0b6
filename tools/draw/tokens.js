// The colours that the controls share; map pieces and bodies have their own.
const COLOR = {
  night0: '#0F1130',
  paperLit: '#FFF6E0',
  paper: '#F4E6C8',
  paperLine: '#BFA376',
  ink: '#1E1729',
  vermilion: '#D13822',
  gold: '#F2B944',
  success: '#3FA777',
  health: '#E5405A',
  mana: '#3F9BEF',
  enemy: '#F0702F',
};
const GRADE = ['', '#B4B1C4', '#6CC264', '#4FA2F2', '#B98CF6', '#F59A38', '#FC6C82', '#35D0C4', '#FFEBA6'];
const ELEMENT = { fire: '#E9552F', water: '#3B8FE8', wind: '#3FB07C', electric: '#E0A818', earth: '#A87242' };
module.exports = { COLOR, GRADE, ELEMENT };
