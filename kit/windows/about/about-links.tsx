import { isSafeLink } from '#common/markup/safe-url.ts'
import { formatString } from '#kit/core/text/format-string.ts'

/** Where the legal texts stand; without an address, their names are no links. */
export const legalLinkProps = {
  tosUrl: { type: String, default: '' },
  privacyUrl: { type: String, default: '' },
}

type Texts = (section: string, key: string) => string

/** A text, which is a link where there is an address that it may lead to */
export function externalLink(text: string, url: string, className: string) {
  if (!url || !isSafeLink(url)) return <span class={className}>{text}</span>
  return (
    <a class={className} href={url} target="_blank" rel="noopener noreferrer">
      {text}
    </a>
  )
}

export function copyrightLine(texts: Texts, year: string) {
  return (
    <div class="content-row copyright">{formatString(texts('copyright', 'copyright'), year)}</div>
  )
}

export function legalLinks(
  texts: Texts,
  { tosUrl, privacyUrl }: { readonly tosUrl: string; readonly privacyUrl: string },
) {
  return [
    externalLink(texts('common', 'terms_of_service'), tosUrl, 'link terms'),
    <span class="ellipsis" />,
    externalLink(texts('common', 'privacy_statements'), privacyUrl, 'link privacy'),
  ]
}
