// Shows the wallet's first screen before the wallet's own script has loaded. The page contains that screen as static
// HTML: the privacy policy for new users, otherwise the lock screen. The HTML exists in English only, so users of other
// languages don't get it. The wallet removes the static screen once it has drawn the same one itself.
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

/**
 * Records the keys and taps that the user enters on the static screen. The wallet replays them in the same order as
 * soon as it has started.
 */
function listen(splash) {
  splash.taken = [];
  const dots = [...splash.querySelectorAll('[role=progressbar] > *')];
  let digits = 0;

  /**
   * Records an input: a key of the keyboard, or the test id of a tapped button. Digits also fill the dots of the PIN.
   */
  function take(input) {
    splash.taken.push(input);
    if (/^(pin-pad-button-)?\d$/.test(input)) digits = Math.min(digits + 1, dots.length);
    if (/backspace$/i.test(input)) digits = Math.max(digits - 1, 0);
    for (const [place, dot] of dots.entries()) dot.classList.toggle('typed', place < digits);
  }
  // Buttons of the static screen receive no events, so the tapped one is found by its position. The 4 pixels around a
  // button count for it, as they do on the wallet's keypad.
  function takeTap({ clientX: x, clientY: y, button: mouseButton }) {
    if (mouseButton !== 0) return;
    const isHit = (button) => {
      const { left, right, top, bottom } = button.getBoundingClientRect();
      return x >= left - 4 && x <= right + 4 && y >= top - 4 && y <= bottom + 4;
    };
    const button = [...splash.querySelectorAll('button, [role=switch]')].find(isHit);
    if (button) take(button.dataset.testid);
  }

  // Listens for `mousedown` instead of `click`. If the wallet replaces the static screen before the button is released,
  // neither the static nor the real button would get the click.
  const inputs = { keydown: ({ key }) => take(key), mousedown: takeTap };
  for (const [name, hear] of Object.entries(inputs)) {
    const keep = (event) => (splash.isConnected ? hear(event) : removeEventListener(name, keep));
    addEventListener(name, keep);
  }
}

// Reloads the page if the wallet's first script can't be loaded, since otherwise nothing would ever react. Errors of
// later scripts are handled by the wallet.
const RETRY_AFTER = 3000;
function retry({ target }) {
  if (target instanceof HTMLScriptElement && target.defer) setTimeout(() => location.reload(), RETRY_AFTER);
}
addEventListener('error', retry, true);
