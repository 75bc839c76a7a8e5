import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { removeStale, root, stop } from './setup.mjs'

const git = (...args) => execFileSync('git', args, { cwd: root, maxBuffer: 2 ** 30, stdio: 'pipe' })

/**
 * A folder with the project as it was at a commit, and with the embedded Python of that time. It lies inside this one, so
 * that its files find the installed packages, which are those of today.
 */
export function sourcesAt(commit) {
  const commits = path.join(root, '.cache/commits')
  const folder = path.join(commits, nameOf(commit))
  if (!fs.existsSync(folder)) {
    const unfinished = `${folder}-${process.pid}`
    fs.mkdirSync(unfinished, { recursive: true })
    execFileSync('tar', ['-x', '-C', unfinished], { input: git('archive', commit) })
    // Of what today's Python was made from, most holds for the older one too.
    for (const name of ['public/python', '.cache/python', '.cache/python-extras']) {
      const made = path.join(root, name)
      if (fs.existsSync(made)) fs.cpSync(made, path.join(unfinished, name), { recursive: true })
    }
    execFileSync('node', [path.join(unfinished, 'scripts/prepare-python.mjs')], { stdio: 'inherit' })
    // Another command may have made it in the meantime.
    if (fs.existsSync(folder)) fs.rmSync(unfinished, { recursive: true })
    else fs.renameSync(unfinished, folder)
  }
  fs.utimesSync(folder, new Date(), new Date())
  removeStale(commits)
  return folder
}

function nameOf(commit) {
  try {
    return git('rev-parse', '--verify', `${commit}^{commit}`).toString().trim()
  } catch {
    stop(`There is no commit «${commit}».`)
  }
}
