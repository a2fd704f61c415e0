import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'

export const projectFolder = resolve(import.meta.dirname, '..')

/** Runs a command with its output shown; ends this process with the command's code when it fails. */
export function run(command, args) {
  const { status, error } = spawnSync(command, args, { cwd: projectFolder, stdio: 'inherit' })
  if (error) console.error(`${command} could not be started: ${error.message}`)
  if (status !== 0) process.exit(status ?? 1)
}

/** What a lock file says of each package, by the folder that it is in. */
function readPackages(path) {
  return JSON.parse(readFileSync(resolve(projectFolder, path), 'utf8')).packages
}

/** What npm noted when it was done. Without a whole note, nothing counts as installed. */
function readInstalled() {
  try {
    return readPackages('node_modules/.package-lock.json')
  } catch {
    return {}
  }
}

/** Whether npm has put all packages of the lock file into place. Those for other machines are optional. */
function hasPackages() {
  const installed = readInstalled()
  const { '': _project, ...wanted } = readPackages('package-lock.json')
  return Object.entries(wanted).every(([folder, { version, optional }]) => {
    const { version: present } = installed[folder] ?? {}
    return present === version || (optional && present === undefined)
  })
}

/** Installs the packages of the lock file when some are missing or of another version. */
export function ensurePackages() {
  if (hasPackages()) return
  console.error('Installing the packages that package-lock.json names. This takes a minute…')
  // The lock file has the packages' checksums, so npm needn't ask whether those that it keeps are still the same.
  run('npm', ['ci', '--prefer-offline', '--no-audit', '--no-fund'])
}
