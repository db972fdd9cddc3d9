/** Every npm command begins here: it checks Node, installs what is missing, then runs the script of its name. */
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Pelora needs Node 20.19 or newer; this is ${process.version}.`);
  process.exit(1);
}

// Imported only now, because an older Node could not even read them.
import('./setup.mjs')
  .then(({ setUp }) => setUp())
  .then(() => import(`./${process.argv[2]}.mjs`))
  .then(({ run }) => run(process.argv[3]))
  .catch((error) => {
    console.error(error.constructor.name === 'Problem' ? error.message : error);
    process.exit(1);
  });
