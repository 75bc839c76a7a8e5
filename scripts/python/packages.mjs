import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { loadPyodide } from 'pyodide'
import { say } from '../setup.mjs'

/** What is imported inside the workers, in the versions that the tests run with. */
export const PACKAGES = { sympy: '1.13.3', mpmath: '1.3.0' }

/** What the Python editor asks, in an archive of its own. */
export const EDITOR_PACKAGES = { jedi: '0.19.1', parso: '0.8.4', pyflakes: '3.2.0' }

const DEBIAN_SUITE = 'trixie'

// Debian comes first because it has the tested versions; the runtime's own distribution has newer ones.
const SOURCES = {
  [`Debian ${DEBIAN_SUITE}`]: fromDebian,
  "the runtime's distribution": fromDistribution,
}

/** Puts the packages into `folder`, from the first source that can be reached, and gives their versions. */
export async function fetchPackages(packages, folder, scratch) {
  const problems = []
  for (const [name, source] of Object.entries(SOURCES)) {
    try {
      const found = await source(Object.keys(packages), folder, scratch)
      const list = Object.entries(found).map((entry) => entry.join(' '))
      say(`packages from ${name}: ${list.join(', ')}`)
      for (const [name, version] of Object.entries(found)) {
        if (!version.startsWith(packages[name]))
          say(`NOTE: ${name} ${version} is not the tested ${packages[name]}`)
      }
      return found
    } catch (error) {
      problems.push(`${name}: ${error.message.trim().split('\n')[0]}`)
    }
  }
  throw new Error(`${Object.keys(packages).join(' and ')} cannot be fetched.\n  ${problems.join('\n  ')}`)
}

/** Through apt, with settings of its own: the machine's lists and packages stay as they are. */
function fromDebian(names, site, scratch) {
  const folder = (name) => {
    fs.mkdirSync(path.join(scratch, name), { recursive: true })
    return path.join(scratch, name)
  }
  fs.writeFileSync(
    path.join(folder('apt/sources'), 'debian.sources'),
    `Types: deb\nURIs: ${debianMirror()}\nSuites: ${DEBIAN_SUITE}\nComponents: main\n` +
      'Signed-By: /usr/share/keyrings/debian-archive-keyring.gpg\n',
  )
  folder('apt/lists/partial')
  folder('apt/cache/archives/partial')
  const settings = {
    'Dir::Etc::sourcelist': '/dev/null',
    'Dir::Etc::sourceparts': folder('apt/sources'),
    'Dir::State::Lists': folder('apt/lists'),
    'Dir::Cache': folder('apt/cache'),
    'Acquire::Languages': 'none',
    'Acquire::http::Timeout': '15',
    'APT::Sandbox::User': 'root',
  }
  const options = Object.entries(settings).flatMap(([name, value]) => ['-o', `${name}=${value}`])
  const downloads = folder('apt/downloads')
  const apt = (...words) =>
    execFileSync('apt-get', ['-qq', ...options, ...words], { cwd: downloads, stdio: 'pipe' })
  apt('update')
  apt('download', ...names.map((name) => `python3-${name}`))

  const found = {}
  for (const file of fs.readdirSync(downloads)) {
    const [, name, version] = file.match(/^python3-([^_]+)_([^_]+)/)
    execFileSync('dpkg-deb', ['-x', path.join(downloads, file), folder('unpacked')])
    found[name] = decodeURIComponent(version)
  }
  fs.cpSync(path.join(scratch, 'unpacked/usr/lib/python3/dist-packages'), site, { recursive: true })
  return found
}

function debianMirror() {
  const folder = '/etc/apt/sources.list.d'
  const more = fs.existsSync(folder) ? fs.readdirSync(folder).map((name) => path.join(folder, name)) : []
  const lists = ['/etc/apt/sources.list', ...more].filter((file) => fs.existsSync(file))
  const text = lists.map((file) => fs.readFileSync(file, 'utf8')).join('\n')
  const mirror = text.match(/^(?:URIs:|deb(?: \[.*?\])?)\s+(\S+\/debian)\/?(?:\s|$)/m)?.[1]
  if (!mirror) throw new Error('this machine has no Debian mirror set up')
  return mirror
}

/** Through the runtime's own package loader, which knows the address. Gives a Python with the packages installed. */
export async function loadFromDistribution(names, packageCacheDir) {
  if (process.env.CI) throw new Error('not asked in continuous integration')
  const python = await loadPyodide({ packageCacheDir })
  const errors = []
  await python.loadPackage(names, { messageCallback() {}, errorCallback: (text) => errors.push(text) })
  if (errors.length) throw new Error(errors.join(' ').replaceAll('\n', ' '))
  return python
}

async function fromDistribution(wanted, site, scratch) {
  const names = wanted.filter((name) => name !== 'pyflakes') // it has none: the editor then checks the syntax only
  const python = await loadFromDistribution(names, path.join(scratch, 'wheels'))
  python.FS.mkdir('/site')
  python.FS.mount(python.FS.filesystems.NODEFS, { root: site }, '/site')
  const versions = python.runPython(`
import shutil, sysconfig
from importlib.metadata import version
shutil.copytree(sysconfig.get_path('purelib'), '/site', dirs_exist_ok=True)
{name: version(name) for name in ${JSON.stringify(names)}}`)
  return Object.fromEntries(versions.toJs())
}
