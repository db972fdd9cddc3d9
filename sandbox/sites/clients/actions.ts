/** Connects a page's button with a request to the wallet, and shows the result beside the button. */
export function onPress(id: string, run: () => Promise<unknown>) {
  const button = document.querySelector<HTMLButtonElement>(`#${id}`);
  const output = document.querySelector<HTMLOutputElement>(`output[for="${id}"]`);
  button?.addEventListener('click', async () => {
    button.disabled = true;
    if (output) output.value = 'Waiting for the wallet…';
    const result = await run().catch((error) => `Failed: ${error?.message ?? error}`);
    if (output) output.value = String(result);
    button.disabled = false;
  });
  // Presses the button immediately if the page's URL ends with the button's id, such as "/#login". This imitates real
  // pages that ask the wallet for something as soon as they are loaded.
  if (location.hash === `#${id}`) button?.click();
}
