import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'

/** Installs packages where that needs no password: on Debian, as root. Elsewhere it does nothing. */
export function installDebianPackages(packages) {
  if (process.getuid?.() !== 0 || !existsSync('/etc/debian_version')) return
  console.log(`Installing ${packages.join(' and ')}…`)
  const quiet = { stdio: ['ignore', 'ignore', 'inherit'] }
  spawnSync('apt-get', ['update', '-qq'], quiet)
  // Another installation may be under way, as on a machine that has just started: wait for it.
  const patient = ['-o', 'DPkg::Lock::Timeout=600']
  spawnSync('apt-get', ['install', '-y', '-qq', ...patient, ...packages], {
    ...quiet,
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
}
