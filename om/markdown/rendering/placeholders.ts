import { escapeHtml } from '#common/html-escape.ts'

/** Elements that a text may begin without ending them. */
const unended = new Set(
  (
    'a abbr address area article aside audio b bdi bdo big blockquote body br button canvas caption center cite code ' +
    'col colgroup dd del details dfn dir div dl dt em fieldset figcaption figure font footer form h1 h2 h3 h4 h5 h6 ' +
    'head header hgroup hr html i img input ins kbd label legend li main map mark math menu meter nav nobr ol optgroup ' +
    'option p picture pre progress q rp rt ruby s samp section select small source span strike strong sub summary sup ' +
    'svg table tbody td tfoot th thead time tr track tt u ul var video wbr'
  ).split(' '),
)

/** Names of the elements that end somewhere in the text, in small letters */
export function readEndedNames(text: string): ReadonlySet<string> {
  return new Set(Array.from(text.matchAll(/<\/([a-z][\w-]*)/gi), ([, name]) => name!.toLowerCase()))
}

/** What stands between two comparisons, as in `a<b and c>d`. */
const compared = /<[abipqsu](?: +\w+)+ *>/gi

/** Has words in angle brackets that are no markup stand as they are written: `List<String>`, `cd <your-folder>`. */
export function showPlaceholders(markup: string, endedNames: ReadonlySet<string>): string {
  return markup
    .replace(compared, escapeHtml)
    .replace(/<([a-z][\w-]*)>/gi, (tag, written: string) => {
      const name = written.toLowerCase()
      return unended.has(name) || endedNames.has(name) ? tag : escapeHtml(tag)
    })
}
