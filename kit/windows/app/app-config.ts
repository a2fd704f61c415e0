import { own } from '#common/own.ts'
import { getHostSetting, getORLI } from '#kit/services/host/host-desktop.ts'

/** What a host desktop knows of an application */
export interface AppConfig {
  readonly jsID?: string
  readonly title?: string
  /** Title and label of the window that presents the application */
  readonly customAboutTitle?: readonly [title: string, label: string]
  readonly icon?: string
  readonly icon_16?: string
  readonly icon_32?: string
  readonly jsBaseURL?: string
  readonly version?: string
  /** The year first */
  readonly buildTime?: string
  readonly hideTaskBtn?: boolean
  readonly autoRestoreSizePos?: boolean
  readonly alwaysCenter?: boolean
  readonly upgradeApp?: boolean
  /** `jsID` of the application that this one launches */
  readonly launchApp?: string
}

/** What the host knows of the application of this key */
export function hostedAppConfig(className: string): AppConfig | undefined {
  return own(getORLI()?.KDX?.Config?.FnMap ?? {}, className)?.config as AppConfig | undefined
}

/** The year in which the application was built or else its host; empty where neither says it. */
export function copyrightYearOf({ buildTime }: AppConfig): string {
  const [year = ''] = buildTime?.split('-') ?? String(getHostSetting('builddate') ?? '').split('/')
  return year
}
