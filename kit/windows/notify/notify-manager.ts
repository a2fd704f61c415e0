/*
 * Puts notices on a page through containers that are mounted when first needed and kept by key.
 * The shorthands choose an icon and lead to `notice`, which fills in an id and a container and
 * hands back a function that removes the entry. The map of containers is the shared state:
 * `getInstance` fills it, and the resize listener walks it to align what exists by then.
 * Installing the plugin makes one manager for the app and replaces the exported
 * `useNotifyManager`.
 */
import { noop } from 'es-toolkit'
import type { App } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { raf } from '#kit/core/dom/frame.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import { uuid } from '#kit/core/fresh-id.ts'
import { makeManager, makeSymbol, notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { mountInstance } from '#kit/core/render/mount-instance.ts'
import {
  NotifyContainer,
  type NotifyContainerProps,
  NotifyDefaultAlignment,
  type NotifyEntry,
} from './notify-container.tsx'
import { NotifyType } from './notify-type.ts'

type Container = InstanceType<typeof NotifyContainer>

interface NotifyOptions extends NotifyContainerProps {
  /** By default the whole page */
  readonly container?: HTMLElement | string
}

/** What a notice says, and where it shows */
export interface NotifyRecord extends Partial<NotifyEntry> {
  readonly instance?: Container
}

/** Shows notices at the corners of a page. */
export class NotifyManager {
  readonly containerEl: HTMLElement
  readonly #instances = new Map<string, Container>()

  constructor(
    readonly app: App,
    readonly options: NotifyOptions = {},
  ) {
    this.containerEl = this.getContainerEl(options.container)
    addResizeListener(this.containerEl, () => {
      // The map is read when the callback runs, so containers made after the constructor are
      // aligned as well.
      raf(() => {
        for (const instance of this.#instances.values()) void instance.align()
      })
    })
  }

  getContainerEl(target?: HTMLElement | string): HTMLElement {
    if (target instanceof HTMLElement) return target
    // A selector that finds nothing ends at the body, just as no target does, so a mistyped
    // selector raises no error.
    return (target && document.querySelector<HTMLElement>(target)) || document.body
  }

  /**
   * Mounts a container without entering it in the map. One that is made by calling this directly
   * is not aligned when the page resizes; `getInstance` is the way to get one that is.
   */
  createInstance(props: NotifyContainerProps): Container {
    const { gap, stackGap } = this.options
    // Only null and undefined fall back to the manager's options, so a gap of 0 counts:
    // `props.gap` 0 with `options.gap` 12 gives 0.
    const all = { ...props, gap: props.gap ?? gap, stackGap: props.stackGap ?? stackGap }
    const { component, anchorEl } = mountInstance(this.app, NotifyContainer, all)
    this.containerEl.append(anchorEl)
    const instance = component as Container
    void instance.align()
    return instance
  }

  /** Makes the container when it is first asked for: later `props` change nothing. */
  getInstance(key: string, props: NotifyContainerProps = {}): Container {
    const known = this.#instances.get(key)
    if (known) return known
    const instance = this.createInstance({ alignment: NotifyDefaultAlignment, ...props })
    this.#instances.set(key, instance)
    return instance
  }

  get instance(): Container {
    // `container` says where the manager appends its elements and is no prop of the component, so
    // it is taken out here.
    const { container: _, ...props } = this.options
    return this.getInstance('default', props)
  }

  /**
   * Reads from the default container, and therefore mounts it if there is none yet.
   */
  getGap(kind: 'normal' | 'stack'): number {
    const { gap, stackGap } = this.instance
    return kind === 'normal' ? gap : stackGap
  }

  error(notice: NotifyRecord | string, content?: string): () => void {
    return this.#show(NotifyType.Important, notice, content)
  }

  suggest(notice: NotifyRecord | string, content?: string): () => void {
    return this.#show(NotifyType.Suggestion, notice, content)
  }

  info(notice: NotifyRecord | string, content?: string): () => void {
    return this.#show(NotifyType.Tips, notice, content)
  }

  /**
   * With a string, that is the title and `content` the text. With an object, `content` is ignored
   * and an icon in the object wins over the one given here. Anything else shows nothing but still
   * returns a function, so callers may call the result without a check.
   */
  #show(icon: NotifyType, notice: unknown, content = ''): () => void {
    if (typeof notice === 'string') return this.notice({ icon, title: notice, content })
    if (typeof notice !== 'object' || notice === null) return noop
    return this.notice({ icon, ...notice })
  }

  /** Gives what takes the notice away. */
  notice(record: NotifyRecord): () => void
  notice(icon?: string | boolean | null, title?: string, content?: string): () => void
  notice(
    first?: NotifyRecord | string | boolean | null,
    title?: string,
    content?: string,
  ): () => void {
    // The positional form becomes a record: `notice('tips', 'Saved')` gives the icon "tips" and
    // the title "Saved". Without a first argument the icon is false.
    const record: NotifyRecord = isRecord(first) ? first : { icon: first ?? false, title, content }
    // The defaults are worked out only for undefined, so a caller with a container of their own
    // doesn't cause the default one to be mounted.
    const { instance = this.instance, id = uuid(), onClose, ...entry } = record
    // Null is no instance, and callers without types may pass it.
    if (!instance) throw new Error('notify instance not found')
    const remove = () => void instance.remove(id)
    void instance.add({
      ...entry,
      id,
      // The caller's handler runs before the entry is removed; if it throws, the entry stays.
      onClose() {
        onClose?.()
        remove()
      },
    })
    return remove
  }
}

export const notifySymbol = makeSymbol<NotifyManager>('notifyManager')

/**
 * Importers see the new value once the plugin is installed, because an exported `let` is a live
 * binding. A copy taken in a variable before that keeps the placeholder, and a second app that
 * installs the plugin replaces the function for everyone.
 */
export let useNotifyManager = notInstalled<NotifyManager>('NotifyManagerPlugin')

export const NotifyManagerPlugin = makePlugin({}, (app, options: NotifyOptions = {}) => {
  const manager = new NotifyManager(app, options)
  useNotifyManager = makeManager(app, '$notifyManager', manager, notifySymbol)
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $notifyManager?: NotifyManager
  }
}
