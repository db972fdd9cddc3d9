/**
 * Entry point of all npm commands: checks the version of Node, installs missing packages, then runs the script with the
 * command's name.
 */
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Pelora needs Node 20.19 or newer; this is ${process.version}.`);
  process.exit(1);
}

// Imported dynamically, because an older Node couldn't parse these files and would fail before the check above.
import('./setup.mjs')
  .then(({ setUp }) => setUp())
  .then(() => import(`./${process.argv[2]}.mjs`))
  .then(({ run }) => run(process.argv[3]))
  .catch((error) => {
    console.error(error.constructor.name === 'Problem' ? error.message : error);
    process.exit(1);
  });
