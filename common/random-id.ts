const characters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

/** A text of letters and digits, each drawn with the same chance. It names things, it guards nothing. */
export function randomId(length = 10): string {
  let id = ''
  for (let i = 0; i < length; i++) id += characters[Math.floor(Math.random() * characters.length)]
  return id
}
