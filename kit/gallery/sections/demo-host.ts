import { removeItems } from '../../core/remove-items.ts'
import type { vNotification as Notification } from '../../index.ts'

type Notice = InstanceType<typeof Notification>

/** px between the notices, and from the page's top */
const gap = 8

/**
 * A host desktop that lives as long as the page shows it: it remembers where windows stood, and puts
 * notices one below the other.
 */
export function startDemoHost(): () => void {
  const settings = new Map<string, unknown>()
  const notices: Notice[] = []
  const place = () => {
    let top = gap
    for (const notice of notices) {
      notice.setTop(top)
      top += notice.getHeight() + gap
    }
  }
  const host = {
    KDX: {
      Config: {
        FnMap: {
          Files: {
            config: { jsID: 'files', title: 'Files', version: '1.2', buildTime: '2026-05' },
          },
          Import: { config: { jsID: 'import', title: 'Import' } },
        },
      },
      UserSettings: {
        getProperty: (id: string, key: string) => settings.get(`${id}/${key}`),
        setProperty: (id: string, key: string, value: unknown) =>
          settings.set(`${id}/${key}`, value),
      },
      NotifyMgr: {
        register(notice: Notice) {
          notices.push(notice)
          place()
          notice._show()
        },
        unregister(notice: Notice) {
          removeItems(notices, notice)
          notice.onDestroy?.()
          place()
        },
      },
    },
  }
  Object.assign(window, { ORLI: host, _S: (key: string) => key === 'is_admin' })
  return () => {
    Reflect.deleteProperty(window, 'ORLI')
    Reflect.deleteProperty(window, '_S')
  }
}
