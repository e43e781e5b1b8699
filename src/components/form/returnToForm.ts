import { onMounted } from 'vue'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/**
 * For a page that edits part of a form and finds the data gone, as after a reload. Returns to the form, or opens `startPage` if
 * no form is open.
 */
export function returnToForm(text: string, formPaths: readonly string[], startPage: string) {
  onMounted(() => {
    toast(text)
    const pages = nav.pages()
    const formIndex = pages.findLastIndex(({ path }) => formPaths.includes(path))
    if (formIndex < 0) nav.redirect(startPage)
    else nav.back(pages.length - 1 - formIndex)
  })
}
