/** The first letters of the first and last name, as an avatar shows them. */
export function initName(name: string): string {
  const pieces = name.split(' ')
  const [first = '', last = ''] = [pieces[0], pieces.length > 1 ? pieces.at(-1) : '']
  return (firstCharacter(first) + firstCharacter(last)).toUpperCase()
}

function firstCharacter(text: string): string {
  // Spread, because a character may take two code units.
  return [...text][0] ?? ''
}
