import { spawnSync } from 'node:child_process'
import { statSync } from 'node:fs'
import { resolve } from 'node:path'

export const projectFolder = resolve(import.meta.dirname, '..')

/** Runs a command with its output shown; ends this process with the command's code when it fails. */
export function run(command, args) {
  const { status, error } = spawnSync(command, args, { cwd: projectFolder, stdio: 'inherit' })
  if (error) console.error(`${command} could not be started: ${error.message}`)
  if (status !== 0) process.exit(status ?? 1)
}

const changedAt = path => statSync(resolve(projectFolder, path), { throwIfNoEntry: false })?.mtimeMs

/** Installs the packages of the lock file when there are none, or when it has changed since. */
export function ensurePackages() {
  const installed = changedAt('node_modules/.package-lock.json')
  if (installed && installed >= changedAt('package-lock.json')) return
  run('npm', ['ci', '--no-audit', '--no-fund'])
}
