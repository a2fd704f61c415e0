/** A number as drawings have it */
export const numberForm = /[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?/i

/** A number, or a sign that belongs to none */
const form = new RegExp(`${numberForm.source}|[-+.e]`, 'gi')

/**
 * The numbers of an attribute. They may stand side by side with nothing between them: "10-5" are two, and so are "1.5.5".
 * What isn't written as a number gives one that is none (NaN).
 */
export const numbersIn = (text: string): number[] => (text.match(form) ?? []).map(Number)
