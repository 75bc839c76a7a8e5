import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { loadPyodide } from 'pyodide'
import { say } from '../setup.mjs'

/** What is imported inside the workers, in the versions that the tests run with. */
export const PACKAGES = { sympy: '1.13.3', mpmath: '1.3.0' }

const DEBIAN_SUITE = 'trixie'

// Debian comes first because it has the tested versions; the runtime's own distribution has newer ones.
const SOURCES = {
  [`Debian ${DEBIAN_SUITE}`]: fromDebian,
  "the runtime's distribution": fromDistribution,
}

/** Puts the packages into `folder`, from the first source that can be reached, and gives their versions. */
export async function fetchPackages(folder, scratch) {
  const problems = []
  for (const [name, source] of Object.entries(SOURCES)) {
    try {
      const found = await source(folder, scratch)
      const list = Object.entries(found).map((entry) => entry.join(' '))
      say(`packages from ${name}: ${list.join(', ')}`)
      for (const [name, wanted] of Object.entries(PACKAGES)) {
        if (!found[name].startsWith(wanted)) say(`NOTE: ${name} ${found[name]} is not the tested ${wanted}`)
      }
      return found
    } catch (error) {
      problems.push(`${name}: ${error.message.trim().split('\n')[0]}`)
    }
  }
  throw new Error(`${Object.keys(PACKAGES).join(' and ')} cannot be fetched.\n  ${problems.join('\n  ')}`)
}

/** Through apt, with settings of its own: the machine's lists and packages stay as they are. */
function fromDebian(site, scratch) {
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
  apt('download', ...Object.keys(PACKAGES).map((name) => `python3-${name}`))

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

/** Through the runtime's own package loader, which knows the address. */
async function fromDistribution(site, scratch) {
  if (process.env.CI) throw new Error('not asked in continuous integration')
  const python = await loadPyodide({ packageCacheDir: path.join(scratch, 'wheels') })
  const errors = []
  await python.loadPackage(Object.keys(PACKAGES), {
    messageCallback() {},
    errorCallback: (text) => errors.push(text),
  })
  if (errors.length) throw new Error(errors.join(' ').replaceAll('\n', ' '))
  python.FS.mkdir('/site')
  python.FS.mount(python.FS.filesystems.NODEFS, { root: site }, '/site')
  const versions = python.runPython(`
import shutil, sysconfig
from importlib.metadata import version
shutil.copytree(sysconfig.get_path('purelib'), '/site', dirs_exist_ok=True)
{name: version(name) for name in ${JSON.stringify(Object.keys(PACKAGES))}}`)
  return Object.fromEntries(versions.toJs())
}
