import { useConfigStore } from '../stores/config.ts'
import type { FileTypeIconOptions } from '../stores/viewer-options.ts'
import { iconCategoryOfExtension } from './file-types.ts'

/** Addresses of the viewer's own icons by `<size>/<category>`. */
const builtInIcons: ReadonlyMap<string, string> = new Map(
  Object.entries(
    import.meta.glob<string>('../assets/FileType/*/*.png', {
      eager: true,
      query: '?url',
      import: 'default',
    }),
  ).map(([path, url]) => [path.split('/').slice(-2).join('/').replace('.png', ''), url]),
)

const besideNoFailure: FileTypeIconOptions = { isPreviewFailed: false }

/** The icon of a kind of file; built-in ones come in 24, 48, 128 and 256 px, others are empty. */
export function fileTypeIconUrl(
  extension: string,
  size: number,
  options = besideNoFailure,
): string {
  return (
    useConfigStore().getFileTypeIconUrl?.(extension, size, options) ??
    builtInIcons.get(`${size}/${iconCategoryOfExtension(extension)}`) ??
    ''
  )
}

/** The icon for an image's `srcset`, with the one of double size for denser screens. */
export function fileTypeIconSrcset(
  extension: string,
  size: number,
  options = besideNoFailure,
): string {
  // In a `srcset` an address ends at the first blank.
  const address = (px: number) => fileTypeIconUrl(extension, px, options).replace(/\s/g, '%20')
  // From a density of 1.5 on the larger picture is the sharper choice.
  return `${address(size)}, ${address(size * 2)} 1.5x`
}
