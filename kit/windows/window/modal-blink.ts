import { defineComponent } from 'vue'
import { extWindowAdapter } from './ext-window-adapter.ts'
import { windowMasks } from './window-masks.ts'

/** ms in which the frame lights up, or fades again, as in `window-frame.css` */
const blinkTime = 200
const blinkCount = 3

/** When the person presses a window that waits for another one, that one blinks: it has to be closed first. */
export const modalBlink = defineComponent({
  mixins: [windowMasks, extWindowAdapter],
  data: () => ({
    blink: false,
    blinkTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  }),
  beforeUnmount() {
    clearTimeout(this.blinkTimer)
  },
  methods: {
    onMaskMouseDown(): void {
      if (this.isLastMaskByOwner) this.blinkModalChild()
    },
    /** Points to the window that has to be closed first. */
    blinkModalChild(): void {
      if (!this.manager) return
      const top = [...this.modalWins].sort(this.manager.sortWindows).at(-1)
      if (top) top.blinkModalChild?.()
      else if (this.isModalized()) {
        this.toFront({ focus: 'force' })
        this.blinkShadow(blinkCount)
      }
    },
    blinkShadow(times: number): void {
      if (times <= 0) return
      clearTimeout(this.blinkTimer)
      this.blink = true
      this.blinkTimer = setTimeout(() => {
        this.blink = false
      }, blinkTime * times)
    },
  },
})
