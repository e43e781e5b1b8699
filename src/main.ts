import '@/app/styles/base.css'
import { createOrvane } from '@/app/createOrvane'

createOrvane().mount('#app')
