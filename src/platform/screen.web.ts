/** The page's body is the phone-sized frame (see public/index.html); the browser's window may be much larger. */
export const screenSize = () => ({ width: document.body.clientWidth, height: document.body.clientHeight });
