/**
 * Fills a print frame with one picture a page, on paper of the first page's size. Gives false when there is no picture
 * of that page; fails when one doesn't load.
 */
export async function showPageImages(
  frame: HTMLIFrameElement,
  urls: readonly (string | null)[],
): Promise<boolean> {
  if (!urls[0]) return false
  const page = frame.contentDocument!
  addStyle(page, 'img { max-width: 99%; max-height: 99%; break-after: page; }')
  for (const url of urls) {
    if (url) await addImage(page, url)
  }
  const { naturalWidth: width, naturalHeight: height } = page.images[0]!
  // With a little room to spare, rounding can't have a picture end on a page of its own.
  addStyle(page, `@page { size: ${width + 1}px ${height + 1}px; margin: 0px; }`)
  return true
}

function addStyle(page: Document, rules: string): void {
  const style = page.createElement('style')
  style.textContent = rules
  page.head.append(style)
}

function addImage(page: Document, url: string): Promise<void> {
  const image = page.createElement('img')
  return new Promise((resolve, reject) => {
    image.onload = () => resolve()
    image.onerror = () => reject(new Error('The picture of a page could not be loaded.'))
    image.src = url
    page.body.append(image)
  })
}
