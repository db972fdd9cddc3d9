/** Buttons that ask the wallet for something and write down what came of it. */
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
  // Some pages ask at once: whoever names the button behind the page's address sees this one do it.
  if (location.hash === `#${id}`) button?.click();
}
