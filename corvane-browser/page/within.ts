/**
 * The only wallet script that runs in iframes of a page on an iPhone. In frames of the same site, `alert`, `confirm`
 * and `prompt` call the page's restricted versions. In frames of other sites, they show nothing.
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
