const rulesByName = new Map<string, string>()

/** Rules of style sheets for fitted fonts, by names in lower case: pictures know nothing of the fonts around them. */
export const fittedRules: ReadonlyMap<string, string> = rulesByName

/** From here on, text in pictures is drawn by this rule where it names the font. Gives a function that removes the rule. */
export function addFontRule(name: string, rule: string): () => void {
  const key = name.toLowerCase()
  rulesByName.set(key, rule)
  return () => void rulesByName.delete(key)
}

export function forgetFontRules(): void {
  rulesByName.clear()
}
