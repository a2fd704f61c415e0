import { nowhere } from './destination.ts'
import type { Group } from './group.ts'

/**
 * Groups in groups; files usually have some ten. What lies deeper is left out, as groups become a tree that is walked
 * by recursion.
 */
const deepest = 1000

/** The open groups of a file. Each has what the one around it had when it began. */
export class GroupStack {
  #current: Group
  readonly #outer: Group[] = []
  /** open groups that lie too deep */
  #tooDeep = 0

  constructor(outermost: Group) {
    this.#current = outermost
  }

  /** the innermost one */
  get current(): Group {
    return this.#current
  }

  /** The outermost group, which the file itself is, doesn't count. */
  get isEmpty(): boolean {
    return this.#outer.length === 0
  }

  open(): void {
    if (this.#outer.length >= deepest) {
      this.#tooDeep++
      return
    }
    this.#outer.push(this.#current)
    this.#current = { ...this.#current, onEnd: undefined }
    this.#current.destination?.openGroup?.()
    if (this.#outer.length === deepest) this.#current.destination = nowhere
  }

  close(): void {
    if (this.#tooDeep > 0) {
      this.#tooDeep--
      return
    }
    const ended = this.#current
    const outer = this.#outer.pop()
    if (!outer) return
    this.#current = outer
    outer.destination?.closeGroup?.()
    ended.onEnd?.()
  }
}
