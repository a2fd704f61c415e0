// A section ends at a semicolon, but not at one in quotes or behind "_", "*" or "\", which take a character along.
const sectionForm = /(?:[^;"_*\\]|"[^"]*"|[_*\\].)*/sy

/** Fails for a code that ends within quotes. */
export function splitSections(code: string): string[] {
  const sections: string[] = []
  for (let at = 0; at <= code.length; at++) {
    sectionForm.lastIndex = at
    const [section] = sectionForm.exec(code)!
    sections.push(section)
    at += section.length
    if (at < code.length && code[at] !== ';') throw new Error(`Format |${code}| unterminated`)
  }
  return sections
}
