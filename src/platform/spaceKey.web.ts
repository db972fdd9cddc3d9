export const spaceKey = (press: () => void): object => ({
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== ' ' || event.repeat) return;
    // The page would scroll.
    event.preventDefault();
    press();
  },
});
