// With these marks a format asks for the long date, or the time, as the reader's own system writes it.
const longDate = /\[\$-(?:F800|x-sysdate)\]/i
const longTime = /\[\$-(?:F400|x-systime)\]/i

/**
 * Shorter formats for dates and times that are written as the reader's country does. Their column
 * was made for what its author saw, which was "1/5/24" in one country and "05/01/2024" in another.
 * The longest comes first.
 */
export function listShorterFormats(code: string, readersDate: string): readonly string[] {
  if (longTime.test(code)) return ['h:mm:ss', 'h:mm']
  if (longDate.test(code)) {
    const dayFirst = /^\W*d/i.test(readersDate)
    const named = dayFirst ? ['d mmmm yyyy', 'd mmm yyyy'] : ['mmmm d, yyyy', 'mmm d, yyyy']
    return [...named, readersDate, ...shorten(readersDate)]
  }
  return code === readersDate ? shorten(readersDate) : []
}

/** Without zeros and blanks before numbers, then without the century. */
function shorten(date: string): string[] {
  const short = date.replace(/d+/gi, 'd').replace(/m+/gi, 'm')
  const close = short.replace(/ (?=[dmy])/gi, '')
  return [short, close, close.replace(/y+/gi, 'yy')]
}
