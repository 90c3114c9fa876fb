import './platform/older'
import './styles/base.css'
import { createApp } from 'vue'
import App from './App.vue'
import { launch } from './App/launch'
// Where nearly everybody starts: its code comes with the start script, not after it.
import './pages/tab/index/index.vue'
import { steadyGrowingTexts } from './platform/growing-texts'

steadyGrowingTexts()
createApp(App).mount('#app')
void launch()
