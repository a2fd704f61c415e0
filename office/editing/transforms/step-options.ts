/** How a transform takes a step. Each kind of transform reads its own options and hands on the rest. */
export interface StepOptions {
  /** The step only goes along with another one, which stays the active step. */
  readonly passive?: boolean
  /** Inserted content isn't tied again to the comments whose ids it carries. */
  readonly ignoreInsertionTrackings?: boolean
  /** false: the step is applied as it is even where changes are only suggested */
  readonly revising?: boolean
  /** which neighbour of a change is tried first for a suggestion to extend: −1, the default, or 1 */
  readonly matchSuggestionBias?: -1 | 1
  /** What stays in the document after a decision keeps pointing to its suggestion. */
  readonly keepResolvedTracking?: boolean
}
