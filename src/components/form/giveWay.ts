import { onMounted } from 'vue'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/**
 * For a page that shows a part of what a form below it has, and finds nothing, as after a reload. The person is led back
 * to the form, or to where one begins.
 */
export function giveWay(text: string, forms: readonly string[], beginning: string) {
  onMounted(() => {
    toast(text)
    const pages = nav.pages()
    const form = pages.findLastIndex(({ path }) => forms.includes(path))
    if (form < 0) nav.redirect(beginning)
    else nav.back(pages.length - 1 - form)
  })
}
