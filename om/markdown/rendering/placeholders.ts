import { escapeHtml } from '#common/markup/html-escape.ts'

/**
 * Names that are markup even if the text never ends the element. Elements that aren't here, such as `<data>` and
 * `<title>`, are more often placeholders.
 */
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

/** Attributes that need no value. */
const bareAttributes = new Set(
  (
    'allowfullscreen async autofocus autoplay border checked compact contenteditable controls default defer disabled ' +
    'download hidden inert ismap itemscope loop multiple muted noresize noshade novalidate nowrap open playsinline ' +
    'popover readonly required reversed selected'
  ).split(' '),
)

/** A tag that holds no more than words: a name, and attributes without values */
const plainTag = /<([a-z][\w-]*)((?:\s+[a-z_:][\w.:-]*)*)\s*>/gi

/**
 * Has words in angle brackets that are no markup stand as they are written: `List<String>`, `cd <your-folder>`,
 * `Dear <first name>`, `a<b and c>d`.
 */
export function showPlaceholders(markup: string, endedNames: ReadonlySet<string>): string {
  return markup.replace(plainTag, (tag, written: string, words: string) => {
    const name = written.toLowerCase()
    const isEnded = endedNames.has(name)
    const attributes = words.toLowerCase().match(/\S+/g) ?? []
    // Behind a single letter, unknown words speak for a comparison, even if the text has such elements: `a<b and c>d`.
    const isMarkup =
      (isEnded && name.length > 1) || attributes.every(attribute => bareAttributes.has(attribute))
    return isMarkup && (isEnded || unended.has(name)) ? tag : escapeHtml(tag)
  })
}

/** Markdown takes `<std::string>` and `<host:port>` for addresses. */
export function isPlaceholderLink(markup: string): boolean {
  return (
    /^<(?!(?:callto|cid|matrix|mailto|sms|tel|xmpp):)[^@]*>$/i.test(markup) &&
    !markup.includes('://')
  )
}
