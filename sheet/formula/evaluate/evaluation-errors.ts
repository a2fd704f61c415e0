/** Ends an evaluation for good, unlike one that ran too deep or late. */
export class EvaluationLimitError extends Error {
  override readonly name = 'EvaluationLimitError'
}

/** The time is over, which says little where the machine was busy or asleep meanwhile. */
export class EvaluationTimeError extends EvaluationLimitError {}

/** Ends all evaluations that wait for a formula which must be evaluated before them. */
export class EvaluationDepthError extends Error {
  override readonly name = 'EvaluationDepthError'
}

/**
 * Ends all evaluations that wait for one another, because the page can't wait any longer. They begin anew
 * in the background.
 */
export class EvaluationLateError extends Error {
  override readonly name = 'EvaluationLateError'
}
