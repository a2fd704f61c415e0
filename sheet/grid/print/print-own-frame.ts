/**
 * Prints what `fill` puts into a frame that lives for this one printing. Browsers name the printout after
 * the page, so the page has the title meanwhile.
 */
export async function printOwnFrame(
  title: string,
  fill: (frame: HTMLIFrameElement) => Promise<void>,
): Promise<void> {
  const frame = document.createElement('iframe')
  try {
    await load(frame)
    frame.contentDocument!.body.style.margin = '0'
    await fill(frame)
    await printUnderTitle(frame, title)
  } finally {
    frame.remove()
  }
}

async function printUnderTitle(frame: HTMLIFrameElement, title: string): Promise<void> {
  // Read only now: the page may have got another one while the frame was filled.
  const pageTitle = document.title
  document.title = title
  try {
    await print(frame)
  } finally {
    document.title = pageTitle
  }
}

/** Some browsers put an empty page into a new frame only later, and drop what was written before. */
function load(frame: HTMLIFrameElement): Promise<void> {
  return new Promise((resolve, reject) => {
    frame.onload = () => resolve()
    frame.onerror = () => reject(new Error('The print frame could not be loaded.'))
    document.body.append(frame)
  })
}

function print({ contentDocument, contentWindow }: HTMLIFrameElement): Promise<void> {
  return new Promise(resolve => {
    contentWindow!.addEventListener('afterprint', () => resolve(), { once: true })
    // Safari prints the whole page where a frame is asked the modern way.
    if (!contentDocument!.execCommand('print')) contentWindow!.print()
  })
}
