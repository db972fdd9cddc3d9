/**
 * All that runs in the frames of a page on an iPhone. They know no wallet, and open no dialogs of their own: those of the
 * same site have the page's, others none.
 */
const outer = window.top as Window;

for (const name of ['alert', 'confirm', 'prompt'] as const) {
  const ask = (text?: string, proposal?: string) => {
    try {
      return outer[name](text, proposal);
    } catch {
      return name === 'confirm' ? false : null;
    }
  };
  Object.assign(window, { [name]: ask });
}
