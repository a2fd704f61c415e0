/** Of a piece; chats have two in each line. Browsers lay out, paint and look for the pointer between any two by itself. */
const mostSigns = 8000
const directionSign = /[\u202a-\u202e\u2066-\u2069]/g
let signCount = 0

/** To be called before the texts of a piece. */
export function forgetDirectionSigns(): void {
  signCount = 0
}

/** Has letters alone say in which direction a text runs that turns more often than anybody could follow. */
export function boundDirectionSigns(text: Text): void {
  signCount += text.data.match(directionSign)?.length ?? 0
  if (signCount > mostSigns) text.data = text.data.replace(directionSign, '')
}
