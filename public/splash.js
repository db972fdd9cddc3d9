// What the wallet begins with stands in the page already, in English. A script of its own shows it: the wallet's comes
// later, and takes it away once it has drawn the same.
const splash = document.getElementById('splash');
const isNew = !localStorage.getItem('pelora-records');
const isEnglish = /^en\b/i.test(navigator.language);
const name = isNew ? isEnglish && 'new' : localStorage.getItem('pelora-splash');
const drawn = document.querySelector(`template[data-splash="${name}"]`);

if (splash && drawn) {
  splash.append(drawn.content);
  listen(splash);
} else {
  splash?.remove();
}

/** What is typed and tapped meanwhile was meant for what stands there: the wallet takes it over, in order. */
function listen(splash) {
  splash.taken = [];
  const dots = [...splash.querySelectorAll('[role=progressbar] > *')];
  let digits = 0;

  /** A key of the keyboard, or the name of a button. */
  function take(input) {
    splash.taken.push(input);
    if (/^(pin-pad-button-)?\d$/.test(input)) digits = Math.min(digits + 1, dots.length);
    if (/backspace$/i.test(input)) digits = Math.max(digits - 1, 0);
    for (const [place, dot] of dots.entries()) dot.classList.toggle('typed', place < digits);
  }
  // A picture takes no touches: what they would have hit is found by its place, with the margin of a key.
  function takeTap({ clientX: x, clientY: y, button: mouseButton }) {
    if (mouseButton !== 0) return;
    const isHit = (button) => {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      return x >= left - 4 && x <= right + 4 && y >= top - 4 && y <= bottom + 4;
    };
    const button = [...splash.querySelectorAll('button, [role=switch]')].find(isHit);
    if (button) take(button.dataset.testid);
  }

  // Not `click`: the wallet may stand there by the time the button is let go, and neither would hear of it.
  const inputs = { keydown: ({ key }) => take(key), mousedown: takeTap };
  for (const [name, hear] of Object.entries(inputs)) {
    const keep = (event) => (splash.isConnected ? hear(event) : removeEventListener(name, keep));
    addEventListener(name, keep);
  }
}

// Without the wallet's script nothing here would ever answer: the page is asked for again. Further ones are the wallet's.
const RETRY_AFTER = 3000;
function retry({ target }) {
  if (target instanceof HTMLScriptElement && target.defer) setTimeout(() => location.reload(), RETRY_AFTER);
}
addEventListener('error', retry, true);
