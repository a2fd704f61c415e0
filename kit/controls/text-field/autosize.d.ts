/** The package brings no types of its own. */
declare module 'autosize' {
  interface Autosize {
    /** Keeps the area as high as its text. It sends "autosize:resized" when the height changes. */
    (area: HTMLTextAreaElement): HTMLTextAreaElement
    update(area: HTMLTextAreaElement): HTMLTextAreaElement
    destroy(area: HTMLTextAreaElement): HTMLTextAreaElement
  }
  const autosize: Autosize
  export default autosize
}
