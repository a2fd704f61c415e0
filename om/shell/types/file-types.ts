import { officeEndings } from '#common/files/office-endings.ts'
import { ItemType } from './item-type.ts'

/** Every known extension, lower case, under the category that names its icon. */
const extensionLists = {
  acc: 'acc accdb accde accdr accdt ade adn adp mam maf maq mar mat mda mdb mde mdf mdn mdt mdw',
  image:
    '3fr arw bmp cr2 crw dcr dng erf gif jpe jpeg jpg k25 kdc mef mos mrw nef orf pef png ptx ' +
    'raf raw rw2 sr2 srf tif tiff x3f ufo ico heic heif svg webp jfif',
  audio:
    'aac ac3 aif ape cda dts flac m4a m4b mid mka mp2 mp3 mpc ogg pcm ra wav wma mp1 mpa ram ' +
    'm4p aiff dsf dff m3u wpl',
  video:
    '3g2 3gp amr asf avi dat divx dvr-ms ifo m1v m2t m2ts m2v m4v mkv mov mpe mpeg mpeg1 ' +
    'mpeg2 mpeg4 mpg mp4 mts ogv qt rm rmvb tp trp ts vob webm wmv xvid vdr',
  doc: `${officeEndings('docx').join(' ')} pages wri`,
  ppt: `${officeEndings('pptx').join(' ')} key`,
  xls: `${officeEndings('xlsx').join(' ')} numbers xlb xlc xld xlk xll xlm xlsb xlv xlw`,
  ai: 'ai',
  psd: 'psd',
  fla: 'fla',
  pdf: 'pdf',
  swf: 'swf f4v flv',
  idn: 'idn indd',
  txt: 'diff erl json lst out patch sml txt',
  markdown: 'markdown md mdown mkdn',
  htm: 'htm html',
  code:
    'actproj ad akp applescript as asax asc ascx asm asmx asp aspx asr as3 bat bkpi c cc ' +
    'cmake coffee cpp cs css cxx erb groovy gvy h haml hh hpp hxx java js jsx less m make ' +
    'mhtml ml mm php pl plist properties py rb sass scala scm script scss sh sql swift tsx vb ' +
    'vi vim xhtml xml xsd xsl yaml yml',
  ttf: 'ttf otf ttc',
  iso: 'iso bin daa img mds nrg',
  zip: '7z bz2 gz jar lzh rar rpm tar tbz tgz txz xz zip zipx',
  exe: 'exe',
  folder: 'folder dir',
  orlidoc: 'odoc',
  orlisheet: 'osheet',
  orlislide: 'oslides',
}

export type FileCategory = keyof typeof extensionLists

/** The categories that have an icon; "xxx" stands for unknown files. */
export type IconCategory = Exclude<FileCategory, 'markdown'> | 'xxx'

export const extensionCategory = indexExtensions(extensionLists)

/** Categories that are missing here have an icon but no type of their own. */
const categoryItemType: Partial<Record<FileCategory, ItemType>> = {
  image: ItemType.IMG,
  audio: ItemType.AUDIO,
  video: ItemType.VIDEO,
  doc: ItemType.DOCX,
  ppt: ItemType.PPTX,
  xls: ItemType.XLSX,
  psd: ItemType.PSD,
  pdf: ItemType.PDF,
  txt: ItemType.TEXT,
  htm: ItemType.TEXT,
  code: ItemType.TEXT,
  markdown: ItemType.MARKDOWN,
  zip: ItemType.ARCHIVE,
  folder: ItemType.FOLDER,
  orlidoc: ItemType.ODOC,
  orlisheet: ItemType.OSHEET,
  orlislide: ItemType.OSLIDE,
}

/** The text after the last dot of a file name, in lower case and without spaces around it; empty without a dot. */
export function extensionOfName(name: string): string {
  const dot = name.lastIndexOf('.')
  return dot < 0
    ? ''
    : name
        .slice(dot + 1)
        .trim()
        .toLowerCase()
}

export function itemTypeOfExtension(extension: string): ItemType {
  const category = extensionCategory.get(extension.toLowerCase())
  return (category && categoryItemType[category]) ?? ItemType.UNSUPPORT
}

export function iconCategoryOfExtension(extension: string): IconCategory {
  const category = extensionCategory.get(extension.toLowerCase()) ?? 'xxx'
  return category === 'markdown' ? 'txt' : category
}

/** Turns lists of extensions by category round; an extension may stand in one list only. */
export function indexExtensions<Category extends string>(
  lists: Readonly<Record<Category, string>>,
): ReadonlyMap<string, Category> {
  const index = new Map<string, Category>()
  for (const category of Object.keys(lists) as Category[]) {
    for (const extension of lists[category].split(' ')) {
      const other = index.get(extension)
      if (other !== undefined) {
        throw new Error(`File extension .${extension} matches both ${other} and ${category} icon.`)
      }
      index.set(extension, category)
    }
  }
  return index
}
