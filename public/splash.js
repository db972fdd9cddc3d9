// What the wallet begins with stands in the page already, in English. A script of its own shows it: the wallet's comes
// later, and takes it away once it has drawn the same.
const splash = document.getElementById('splash');
const isNew = !localStorage.getItem('pelora-records');
const isEnglish = /^en\b/i.test(navigator.language);
const name = isNew ? isEnglish && 'new' : localStorage.getItem('pelora-splash');
const drawn = document.querySelector(`template[data-splash="${name}"]`);

if (splash && drawn) {
  splash.append(drawn.content);
  splash.typed = [];
  const keep = ({ key }) => (splash.isConnected ? splash.typed.push(key) : removeEventListener('keydown', keep));
  addEventListener('keydown', keep);
} else {
  splash?.remove();
}

// Without the wallet's script nothing here would ever answer: the page is asked for again. Further ones are the wallet's.
const RETRY_AFTER = 3000;
function retry({ target }) {
  if (target instanceof HTMLScriptElement && target.defer) setTimeout(() => location.reload(), RETRY_AFTER);
}
addEventListener('error', retry, true);
