import { type CSSProperties, defineComponent } from 'vue'
import { stringKey } from '#kit/core/text/string-key.ts'

export const MaskLayerType = {
  /** The window waits for a modal one above it. */
  OWNER: 'owner',
  /** The window is busy. There is at most one such layer. */
  STATUS: 'status',
} as const

interface MaskLayer {
  readonly type: (typeof MaskLayerType)[keyof typeof MaskLayerType]
  readonly opacity?: number
  readonly text?: string
}

/** What lies over a window while it can't be used */
export const windowMasks = defineComponent({
  mixins: [stringKey],
  data: () => ({
    /** The uppermost last */
    maskStack: [] as readonly MaskLayer[],
    maskCls: 'v-window-mask',
  }),
  computed: {
    lastMaskLayer(): MaskLayer | undefined {
      return this.maskStack.at(-1)
    },
    isMasking(): boolean {
      return this.maskStack.length > 0
    },
    isLastMaskByOwner(): boolean {
      return this.lastMaskLayer?.type === MaskLayerType.OWNER
    },
    /** White in dark themes, too: apps know it so. */
    maskStyle(): CSSProperties {
      return { opacity: this.lastMaskLayer?.opacity, backgroundColor: '#FFFFFF' }
    },
  },
  methods: {
    mask(opacity?: number): void {
      this.maskStack = [...this.maskStack, { type: MaskLayerType.OWNER, opacity }]
    },
    unmask(): void {
      const last = this.maskStack.findLastIndex(({ type }) => type === MaskLayerType.OWNER)
      this.maskStack = this.maskStack.filter((_, index) => index !== last)
    },
    setStatus(opacity?: number, text?: string): void {
      this.clearStatus()
      this.maskStack = [...this.maskStack, { type: MaskLayerType.STATUS, opacity, text }]
    },
    setStatusBusy(opacity = 0.4, text?: string): void {
      this.setStatus(opacity, text ?? this._i18n('common', 'loading'))
    },
    clearStatus(): void {
      this.maskStack = this.maskStack.filter(({ type }) => type !== MaskLayerType.STATUS)
    },
  },
})
