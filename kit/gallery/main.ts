/*
 * Builds the whole gallery and mounts it on the #gallery element.
 */
import { createGallery } from './gallery.tsx'

const gallery = await createGallery()
gallery.mount('#gallery')
