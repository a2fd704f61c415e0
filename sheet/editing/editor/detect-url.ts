import { isSafeLink } from '#common/markup/safe-url.ts'
import { isMailAddress, URL_PATTERN } from '../../shared/url-text.ts'

/** What a cell shows of a link, and where that leads */
export interface LinkParts {
  readonly display: string
  readonly location: string
}

/** Common endings, which make a typed name a web address. Others may be a file's: "report.md". */
const domains = new Set(
  `com ru net org de jp uk br pl in it fr info au nl cn ir es cz biz kr ca eu za ua co gr ro se tw mx vn ch at
  be tr dk tv hu me ar us no sk fi cl id nz pt by ie kz il my cc hk sg lt edu io su pk xyz bg th рф hr lv pe az
  ae rs tk ph si ee mobi pro ws ve asia ng pw gov sa nu club ma cat lk ge xxx fm uz is am name gl moe`.split(
    /\s+/,
  ),
)

/** Not searched for: in a long text without blanks that takes a twentieth of a second, and a paste has many texts. */
const firstAddress = new RegExp(`^${URL_PATTERN.source}`, URL_PATTERN.flags)

/** The link that a typed text becomes. Null unless the text begins with an address, and has no second one. */
export function detectUrl(text: unknown): LinkParts | null {
  if (typeof text !== 'string' || text.startsWith('=')) return null
  const address = firstAddress.exec(text)?.[0]
  const location = address && completeAddress(address)
  // Some texts only look like one: "50%.com", "Website:example.com".
  if (!location || !isSafeLink(location)) return null
  return URL_PATTERN.test(text.slice(address.length)) ? null : { display: text, location }
}

function completeAddress(address: string): string | null {
  // Phones begin a text with a capital: "Https://".
  if (/^(https?:\/\/|mailto:)/i.test(address)) return address
  const domain = address.split('/', 1)[0]!.split('.').at(-1)!.toLowerCase()
  if (!domains.has(domain)) return null
  return isMailAddress(address) ? `mailto:${address}` : `http://${address}`
}
