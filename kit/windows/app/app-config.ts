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
  readonly launchApp?: string
}
