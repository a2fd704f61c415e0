import { i18nText } from '#om/strings/lookup.ts'
import './missing-parts-notice.css'

/** Says that cells or pictures are missing because something couldn't be loaded. */
export function MissingPartsNotice({ tryAgain }: { readonly tryAgain: () => void }) {
  return (
    <div class="om-missing-parts" role="status">
      {i18nText('missing_parts', 'message')}
      <button type="button" onClick={tryAgain}>
        {i18nText('missing_parts', 'try_again')}
      </button>
    </div>
  )
}
