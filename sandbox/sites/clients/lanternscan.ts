// Closes the window when the page's close button is pressed.
document.querySelector('#close')?.addEventListener('click', () => window.close());
