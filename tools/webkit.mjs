import { spawn, spawnSync } from 'node:child_process'
import { createServer } from 'node:net'
import { installDebianPackages } from './debian-packages.mjs'

/** ms for one answer of the browser */
const patience = 60_000

const isInstalled = command => !spawnSync(command, ['--help'], { stdio: 'ignore' }).error

/** Finds WebKit with what drives it, on Debian as root installs them, or ends with how to get them. */
export function ensureWebkit() {
  const commands = ['WebKitWebDriver', 'Xvfb']
  if (commands.every(isInstalled)) return
  installDebianPackages(['webkit2gtk-driver', 'xvfb'])
  if (commands.every(isInstalled)) return
  console.error(
    'WebKit was not found: install it (Debian: apt-get install webkit2gtk-driver xvfb).',
  )
  process.exit(1)
}

/** Starts a WebKit on a screen that nobody sees. Both end with this process at the latest. */
export async function startWebkit() {
  // A signal would end this process without the event by which its children are ended.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1))
  const screen = startChild('Xvfb', ['-displayfd', '3', '-screen', '0', '1280x1024x24'])
  // It picks a display that is free, and tells its number when it is ready.
  const display = await firstText(screen, 3)
  const port = await freePort()
  const driver = startChild('WebKitWebDriver', [`--port=${port}`], {
    DISPLAY: `:${display.trim()}`,
    GDK_BACKEND: 'x11',
    LIBGL_ALWAYS_SOFTWARE: '1',
  })
  const address = `http://127.0.0.1:${port}`
  const latest = performance.now() + patience
  while (!(await fetch(`${address}/status`).catch(() => undefined))?.ok) {
    const isLate = performance.now() > latest
    if (isLate || driver.exitCode !== null) throw new Error("WebKit's driver doesn't answer.")
    await new Promise(resolve => setTimeout(resolve, 50))
  }
  const { sessionId } = await send('POST', `${address}/session`, {
    capabilities: { alwaysMatch: { timeouts: { script: patience, pageLoad: patience } } },
  })
  return new WebkitPage(`${address}/session/${sessionId}`)
}

/** The one page of the browser, by the W3C's WebDriver protocol. */
class WebkitPage {
  constructor(session) {
    this.session = session
  }

  async open(url) {
    await send('POST', `${this.session}/url`, { url })
  }

  /** What runs from now on does so in the frame, until another page is opened. */
  async enterFrame(selector) {
    const using = 'css selector'
    const id = await send('POST', `${this.session}/element`, { using, value: selector })
    await send('POST', `${this.session}/frame`, { id })
  }

  /** Gives what the function does. It runs in the page, and knows nothing but its arguments. */
  async run(run, ...args) {
    const script = `
      const done = arguments[arguments.length - 1]
      Promise.resolve((${run})(...arguments)).then(value => done({ value }), error => done({ error: String(error) }))`
    const { value, error } = await send('POST', `${this.session}/execute/async`, { script, args })
    if (error) throw new Error(error)
    return value
  }
}

async function send(method, url, body) {
  const response = await fetch(url, {
    method,
    body: body && JSON.stringify(body),
    signal: AbortSignal.timeout(2 * patience),
  })
  const { value } = await response.json()
  if (!response.ok) throw new Error(`${value.error}: ${value.message}`)
  return value
}

function startChild(command, args, env = {}) {
  const child = spawn(command, args, {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    env: { ...process.env, ...env },
  })
  // Whoever waits for it finds out that it didn't start; unheard, the error would end this process.
  child.on('error', () => {})
  process.on('exit', () => child.kill())
  return child
}

function firstText(child, channel) {
  return new Promise((resolve, reject) => {
    child.stdio[channel].once('data', data => resolve(String(data)))
    child.once('close', () => reject(new Error(`${child.spawnfile} has ended.`)))
  })
}

async function freePort() {
  const server = createServer()
  await new Promise(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address()
  await new Promise(resolve => server.close(resolve))
  return port
}
