import { defineComponent, type PropType } from 'vue'
import { getMountElement, type MountTarget } from '../align/mount-element.ts'
import type { Alignment } from '../align/use-align.ts'
import { getAppProperties } from '../app-properties.ts'
import { isServer } from '../build.ts'
import { useConfigConsumer } from '../config/config-consumer.ts'
import { remind } from '../console.ts'
import { isRectInRect } from '../dom/geometry.ts'
import { inject, type Provided } from '../provide.ts'
import { Portal } from './portal.tsx'

/**
 * Who may say into which element popups go: the window around the component ("root"), the nearest
 * scroll area or the like ("ancestor"), the app's popup manager, or the component's own property
 * `popupContainer` ("config").
 */
export type RetrieveContainerKeys = 'root' | 'ancestor' | 'manager' | 'config'

/** A component around others that takes their popups in, such as a scrollbar or a window. */
export interface AdaptiveContainer {
  getAdaptiveContainer?(): MountTarget
  /** True: its answer counts whatever the popup's component allows. */
  forceUseAdaptiveContainer?(): boolean
  /** False: the next one around it takes them. */
  hasRoomForPopups?(): boolean
  readonly 'adaptive-container'?: Provided<AdaptiveContainer>
}

interface ContainerCandidate {
  readonly container?: HTMLElement
  readonly type: RetrieveContainerKeys
  readonly force: boolean
}

const allSources: readonly RetrieveContainerKeys[] = ['root', 'ancestor', 'manager', 'config']

/** For components that open popups: where these are drawn, and how they are placed. */
export const hasPopupContainer = defineComponent({
  // For components with a template, which draw their popup by this name
  components: { vPortal: Portal },
  mixins: [
    inject<'adaptive-container-root', Provided<AdaptiveContainer>>('adaptive-container-root'),
    inject<'adaptive-container', Provided<AdaptiveContainer>>('adaptive-container'),
    useConfigConsumer('hasPopupContainer', 'Popup'),
  ],
  props: {
    popupContainer: [Function, String, Object] as PropType<MountTarget>,
    /** True stands for all sources, false for all but the ancestor. */
    useAdaptiveContainer: {
      type: [Array, Boolean] as PropType<readonly RetrieveContainerKeys[] | boolean>,
      default: () => allSources,
    },
    alignment: {
      type: [Object, String] as PropType<Alignment>,
      default: () => ({ pos: 'tl->bl', offset: [0, 1] }),
    },
  },
  computed: {
    innerUseAdaptiveContainer(): readonly RetrieveContainerKeys[] {
      const allowed = this.getPopupConfigValue('useAdaptiveContainer')
      if (typeof allowed !== 'boolean') return allowed
      return allowed ? allSources : allSources.filter(source => source !== 'ancestor')
    },
    innerPopupContainer(): MountTarget {
      return this.getPopupConfigValue('popupContainer')
    },
    innerAlignment(): Alignment {
      return this.getPopupConfigValue('alignment')
    },
  },
  mounted() {
    if (getAppProperties(this).$popupManager) return
    remind(
      'without popup manager, z-index will not be adatpive and will not have global popup container injected',
      this,
    )
  },
  methods: {
    // Apps know the next four by these names. Each gives a candidate, and no element.
    getRootContainerEl(): ContainerCandidate {
      return this.askContainer('root', this['adaptive-container-root']?.instance)
    },
    getAncestorContainerEl(): ContainerCandidate {
      let provider = this['adaptive-container']?.instance
      while (provider?.hasRoomForPopups?.() === false) {
        provider = provider['adaptive-container']?.instance
      }
      return this.askContainer('ancestor', provider)
    },
    getManagerContainerEl(): ContainerCandidate {
      const container = getAppProperties(this).$popupManager?.getPopupContainer()
      return { container: this.getElement(container), type: 'manager', force: false }
    },
    getConfigContainerEl(): ContainerCandidate {
      const container = this.getElement(this.innerPopupContainer)
      return { container, type: 'config', force: false }
    },
    askContainer(
      type: RetrieveContainerKeys,
      provider: AdaptiveContainer | undefined,
    ): ContainerCandidate {
      return {
        container: this.getElement(provider?.getAdaptiveContainer?.()),
        type,
        force: provider?.forceUseAdaptiveContainer?.() ?? false,
      }
    },
    /** The first container whose source is allowed, unless one forces itself on all popups. */
    getContainerEl(): HTMLElement | undefined {
      if (isServer) return undefined
      const candidates = [
        this.getConfigContainerEl(),
        this.getAncestorContainerEl(),
        this.getRootContainerEl(),
        this.getManagerContainerEl(),
      ]
      const chosen =
        candidates.find(candidate => candidate.force) ??
        candidates.find(
          ({ type, container }) => container && this.innerUseAdaptiveContainer.includes(type),
        )
      return chosen?.container ?? document.body
    },
    /** True also for an element that touches the container's edge, and where one of them is missing. */
    outOfContainer(el: Element | null | undefined): boolean {
      const container = this.getContainerEl()
      if (!el || !container) return true
      return !isRectInRect(el.getBoundingClientRect(), container.getBoundingClientRect())
    },
    /** Unlike `outOfContainer`, false for an element that touches the edge, and without a container. */
    outOfContainerHeight(el: Element): boolean {
      const container = this.getContainerEl()
      if (!container) return false
      const inner = el.getBoundingClientRect()
      const outer = container.getBoundingClientRect()
      return inner.top < outer.top || inner.bottom > outer.bottom
    },
    getElement(source: MountTarget): HTMLElement | undefined {
      return getMountElement(source)
    },
  },
})
