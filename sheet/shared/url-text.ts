/** What counts as a web address in a cell's text, and in links that are pasted. */
export const URL_PATTERN =
  /(?:https?:\/\/)?(?:www\.)?[\w\-@:%.+~#=]{1,256}\.[a-zA-Z0-9()]{1,6}\b[\w\-()@:%+.~#?&/=*]*/i

const wholeUrl = new RegExp(`^${URL_PATTERN.source}$`, URL_PATTERN.flags)

export function isUrlText(value: unknown): value is string {
  return typeof value === 'string' && wholeUrl.test(value)
}

const mailAddress = /^[\w"`!#$%&'*+\-/=?^{|}~.\\,()<>]+@[\w&%!#+.-]+$/

export function isMailAddress(text: string): boolean {
  return mailAddress.test(text)
}
