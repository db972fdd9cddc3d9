export const spaceKey = (press: () => void): object => ({
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== ' ' || event.repeat) return;
    // Prevents the browser from scrolling the page.
    event.preventDefault();
    press();
  },
});
