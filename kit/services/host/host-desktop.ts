/**
 * The web desktop that may surround the page. Whatever it offers may be missing, so that every
 * member is optional and callers skip the step: `getORLI()?.KDX?.AppMgr?.register?.(app)`.
 */
export interface HostDesktop {
  readonly API?: {
    readonly RequestPromise?: (request: WebApiRequest) => Promise<unknown>
    /** Texts of failed requests by error code. */
    readonly Errors?: { readonly core?: Readonly<Record<string, string>> }
  }
  readonly Debug?: { readonly error?: (text: string) => void }
  readonly KDX?: HostServices
}

export interface WebApiRequest {
  readonly api: string
  readonly method: string
  readonly version: number
  readonly params?: Readonly<Record<string, unknown>>
  /** Names of the parameters that are sent encrypted. */
  readonly encryption?: readonly string[]
}

/** The services of the desktop, by the host's own names */
export interface HostServices {
  readonly Config?: { readonly FnMap?: Readonly<Record<string, { readonly config?: unknown }>> }
  readonly AppMgr?: {
    readonly register?: (app: unknown) => void
    readonly unregister?: (app: unknown) => void
  }
  readonly UserSettings?: {
    readonly getProperty?: (jsId: string, key: string) => unknown
    readonly setProperty?: (jsId: string, key: string, value: unknown) => void
  }
  readonly StatusNotifier?: {
    readonly fireEvent?: (name: string, window?: unknown) => void
    readonly on?: (name: string, handler: () => void) => void
    readonly un?: (name: string, handler: () => void) => void
  }
  readonly NotifyMgr?: {
    readonly register?: (notifier: unknown) => void
    readonly unregister?: (notifier: unknown) => void
  }
  readonly IconSizeManager?: {
    readonly getIconPath?: (path: string, kind: string) => string
    /** px */
    readonly getRes?: (kind: string) => number
  }
  readonly Utils?: {
    readonly Notify?: { readonly BindEvent?: (click: MouseEvent) => void }
    readonly Logout?: { readonly action?: () => void }
    readonly addFavIconLink?: (url: string, type: string, sizes: string) => void
  }
  readonly UIString?: { readonly GetLocalizedString?: (title: string, jsId: string) => string }
  readonly Packages?: { readonly getPkgId?: (jsId: string) => string }
  /** Height in px */
  readonly TaskBar?: { readonly height?: number }
  readonly Desktop?: { readonly appendChild?: (component: unknown) => void }
  readonly AppLaunch?: (name: string, options: { topic: string }, standalone: boolean) => void
  readonly WindowLaunch?: (name: string, options: { topic: string }) => void
  readonly onBasicBeforeUnload?: OnBeforeUnloadEventHandlerNonNull
  readonly AppWindow?: HostClass
}

export type HostClass = abstract new (...args: never[]) => object

/** The host's own window toolkit. */
export interface HostToolkit {
  readonly Window?: HostClass
  readonly getClassByName?: (name: string) => (new (options: object) => object) | undefined
  readonly apply?: (target: object, members: object) => object
  readonly get?: (id: string) => unknown
  readonly dd?: {
    readonly Registry?: { readonly register?: (zone: unknown, group: string) => void }
  }
}

export function getORLI(): HostDesktop | undefined {
  return hostGlobal('ORLI') as HostDesktop | undefined
}

export function getHostToolkit(): HostToolkit | undefined {
  return hostGlobal('ORLIToolkit') as HostToolkit | undefined
}

/** A setting of the host, such as the date of its build. */
export function getHostSetting(key: string): unknown {
  const lookup = hostGlobal('_S')
  return typeof lookup === 'function' ? lookup(key) : undefined
}

/**
 * A text of the host: its own (`_T`) or its library's (`_JSLIBSTR`). The global may also be an element
 * of a shown file with that id, so only a function is called.
 */
export function getHostText(
  source: '_T' | '_JSLIBSTR',
  section: string,
  key: string,
): string | undefined {
  const lookup = hostGlobal(source)
  const text: unknown = typeof lookup === 'function' ? lookup(section, key) : undefined
  return typeof text === 'string' ? text : undefined
}

/** True where the page was built without the kit's own texts. */
export function areKitTextsEjected(): boolean {
  return hostGlobal('OVC_EJECT_I18N') === true
}

function hostGlobal(name: string): unknown {
  return typeof window === 'undefined' ? undefined : Reflect.get(window, name)
}
