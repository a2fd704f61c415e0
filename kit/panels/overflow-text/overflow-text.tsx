import { defineComponent, nextTick } from 'vue'
import { isSqueezed } from '#kit/controls/overflow/spacer.ts'
import { addResizeListener } from '#kit/core/dom/observers.ts'
import './overflow-text.css'

interface SplitText {
  readonly head: string
  readonly tail: string
}

/** `removed` characters fewer, first from the end of the head and then from the start of the tail */
function shorten({ head, tail }: SplitText, removed: number): string {
  if (removed === 0) return head + tail
  const [heads, tails] = [[...head], [...tail]]
  const kept = heads.slice(0, Math.max(0, heads.length - removed))
  return `${kept.join('')}...${tails.slice(Math.max(0, removed - heads.length)).join('')}`
}

/** One line that is shortened before its end, so that the end stays in view: a file's ending, say. */
export const OverflowText = defineComponent({
  name: 'OverflowText',
  props: {
    content: { type: String, default: '' },
    /** Characters at the end that stay as long as possible */
    tailLength: { type: Number, default: 0 },
    /** The end that stays begins at the last occurrence of this text, if that is earlier. */
    tailBeginWith: String,
  },
  data: () => ({
    shown: '',
    newestRun: 0,
    stopWatchingSize: undefined as (() => void) | undefined,
  }),
  computed: {
    parts(): SplitText {
      const { content, tailBeginWith } = this
      const found = tailBeginWith ? content.lastIndexOf(tailBeginWith) : -1
      const end = found < 0 ? content.length : found
      const wanted = Math.min(Math.max(0, content.length - this.tailLength), end)
      // Not in the middle of a character that takes two code units
      const cut = (content.codePointAt(wanted - 1) ?? 0) > 0xffff ? wanted - 1 : wanted
      return { head: content.slice(0, cut), tail: content.slice(cut) }
    },
  },
  watch: {
    parts: {
      immediate: true,
      handler() {
        this.shown = this.content
        void this.fit()
      },
    },
  },
  mounted() {
    this.stopWatchingSize = addResizeListener(this.$el, () => void this.fit())
  },
  beforeUnmount() {
    this.stopWatchingSize?.()
    this.newestRun += 1
  },
  methods: {
    /**
     * Finds by bisection the least number of characters that have to go. A newer run ends an older one,
     * for which everything `fits` from then on.
     */
    async fit(): Promise<void> {
      this.newestRun += 1
      const run = this.newestRun
      const { head, tail } = this.parts
      const fits = async (removed: number) => {
        this.shown = shorten(this.parts, removed)
        await nextTick()
        return run !== this.newestRun || !isSqueezed(this.$refs.spacer)
      }
      if (await fits(0)) return
      let [tooFew, enough] = [0, [...head].length + [...tail].length]
      while (enough - tooFew > 1) {
        const middle = Math.floor((tooFew + enough) / 2)
        if (await fits(middle)) enough = middle
        else tooFew = middle
        if (run !== this.newestRun) return
      }
      await fits(enough)
    },
  },
  render() {
    return (
      <div class="v-overflow-text">
        <span class="v-overflow-text-content">{this.shown}</span>
        <span ref="spacer" class="v-overflow-text-spacer" />
      </div>
    )
  },
})
