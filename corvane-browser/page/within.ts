/**
 * The only wallet script that runs in the frames of a page on an iPhone. Frames get no wallet provider. Their dialogs
 * go through the page's restricted ones if the frame belongs to the same site; frames of other sites can't open any.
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
