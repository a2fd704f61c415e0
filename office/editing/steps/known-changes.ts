import type { RootNode } from '#office/model/nodes/root-node.ts'

/** What a step made of a document. */
interface Change {
  readonly before: RootNode
  readonly after: RootNode
}

/**
 * What several steps made at once, none of which depends on the others. The first one that is applied makes the whole
 * change, and the others find it done.
 */
interface JointChange extends Change {
  readonly isFirst: boolean
  readonly isLast: boolean
}

/**
 * What a step is known to make of a very document. Its fields, which are all that a mapped or stored step has, can't tell
 * everything: text that comes into another block drops the marks that it has from there anyway, and texts of one style become
 * one. So a step that is undone at once gives back the very document of before.
 */
export class KnownChanges {
  /** what the step made when it was last applied */
  #made: Change | null = null
  /** the change that the step undoes */
  #undone: Change | null = null
  /** the change that the step makes together with others */
  #joint: JointChange | null = null

  /** Has the steps, once applied in their order, make one change of the document together. */
  static join(steps: readonly KnownChanges[], before: RootNode, after: RootNode): void {
    const last = steps.length - 1
    for (const [index, known] of steps.entries()) {
      known.#joint = { before, after, isFirst: index === 0, isLast: index === last }
    }
  }

  /** Those of the step that is applied in place of `other`. */
  takeOver(other: KnownChanges): void {
    this.#undone = other.#undone
    this.#joint = other.#joint
  }

  /** The joint change, if this is the document for the step in it: that before it for the first step, else that after it. */
  jointAt(doc: RootNode): JointChange | null {
    const joint = this.#joint
    return joint && doc === (joint.isFirst ? joint.before : joint.after) ? joint : null
  }

  /** The document before the change that the step undoes, if that made `doc`. */
  documentBefore(doc: RootNode): RootNode | null {
    return this.#undone?.after === doc ? this.#undone.before : null
  }

  /** The step was applied. */
  note(before: RootNode, after: RootNode): void {
    this.#made = { before, after }
  }

  /** Tells those of the step that undoes this one what is known of its change of `doc`. */
  tellInverse(inverse: KnownChanges, doc: RootNode): void {
    const joint = this.jointAt(doc)
    if (joint) {
      const { before, after, isFirst, isLast } = joint
      inverse.#joint = { before: after, after: before, isFirst: isLast, isLast: isFirst }
    } else if (this.#made?.before === doc) inverse.#undone = this.#made
  }
}
