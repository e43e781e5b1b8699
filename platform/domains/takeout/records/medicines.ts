/** The package insert of a medicine, with the field names of the app. */
export interface MedicineInsert {
  indications: string
  dosage: string
  storage: string
  ingredients: string
  appearance: string
  sideEffects: string
  contraindications: string
  precautions: string
  drugInteractions: string
  specification: string
  packaging: string
  shelfLife: string
  approvalNumber: string
  manufacturer: string
}

/** How to recognise the rows of a merchant's own description by their titles. */
const titles: Partial<Record<keyof MedicineInsert, RegExp>> = {
  indications: /主治|适应/,
  dosage: /用法|用量/,
  storage: /贮|储/,
  ingredients: /成\s*份|成分/,
  appearance: /性\s*状/,
  sideEffects: /不良反应/,
  contraindications: /禁\s*忌/,
  precautions: /注意/,
  drugInteractions: /相互作用/,
  specification: /规\s*格/,
  packaging: /包\s*装/,
  shelfLife: /有\s*效\s*期/,
  approvalNumber: /批准文号/,
  manufacturer: /生产/,
}

export const readInsert = (rows: { title: string; description: string }[]): Partial<MedicineInsert> =>
  Object.fromEntries(
    Object.entries(titles).flatMap(([field, title]) => {
      const row = rows.find((one) => one.description && title.test(one.title))
      return row ? [[field, row.description]] : []
    }),
  )

export interface DemoMedicine {
  picture: string
  name: string
  group: string
  price: number
  needsPrescription: boolean
  /** Illnesses that the medicine treats. */
  tags: string[]
  insert: MedicineInsert
}

/** Group, picture, name, contents, price, whether it needs a prescription ("处方"), illnesses, dosage. */
const lines = `
感冒发热|cold|感冒灵颗粒|9袋|16.8||感冒,头痛,发热,鼻塞|开水冲服，一次1袋，一日3次
感冒发热|ibuprofen|布洛芬缓释胶囊|24粒|22.5||发热,头痛,牙痛,关节痛|口服，一次1粒，一日2次
感冒发热|lianhua|清瘟胶囊|48粒|29.8||流行性感冒,咽喉肿痛|口服，一次4粒，一日3次
感冒发热|cough|川贝枇杷膏|150ml|32||咳嗽,咽喉干痒|口服，一次15毫升，一日3次
抗感染|amoxicillin|阿莫西林胶囊|36粒|18.5|处方|急性咽炎,急性扁桃体炎,中耳炎,支气管炎|口服，一次2粒，每6至8小时1次
抗感染|cefuroxime|头孢呋辛酯片|12片|36.8|处方|急性支气管炎,尿路感染,鼻窦炎|饭后口服，一次1片，一日2次
抗感染|ointment|莫匹罗星软膏|10g|25.6||脓疱疮,毛囊炎|涂于患处，一日3次
肠胃用药|montmorillonite|蒙脱石散|10袋|15.9||急性腹泻,慢性腹泻|倒入50毫升温水中冲服，一次1袋，一日3次
肠胃用药|omeprazole|奥美拉唑肠溶胶囊|28粒|34|处方|胃溃疡,十二指肠溃疡,反流性食管炎|早晨空腹口服，一次1粒，一日1次
肠胃用药|probiotic|益生菌粉|20袋|69||肠道菌群失调|温水冲服，一次1袋，一日1次
慢病用药|amlodipine|氨氯地平片|28片|39.8|处方|高血压,心绞痛|口服，一次1片，一日1次
慢病用药|losartan|氯沙坦钾片|14片|45.5|处方|高血压,糖尿病肾病|口服，一次1片，一日1次
慢病用药|metformin|二甲双胍片|60片|28.9|处方|2型糖尿病|随餐口服，一次1片，一日2次
慢病用药|atorvastatin|阿托伐他汀钙片|14片|52|处方|高胆固醇血症,冠心病|口服，一次1片，一日1次
慢病用药|test|血糖试纸|50片|65||血糖监测|取指尖血一滴，按血糖仪提示操作
皮肤与过敏|loratadine|氯雷他定片|12片|21.8||过敏性鼻炎,荨麻疹|口服，一次1片，一日1次
皮肤与过敏|eyedrops|玻璃酸钠滴眼液|5ml|38||干眼症,眼疲劳|滴眼，一次1滴，一日5次
家庭常备|band|防水创可贴|50片|12.9||小创口|清洁伤口后贴于患处
家庭常备|iodine|碘伏消毒液|100ml|8.5||伤口消毒|用棉签涂于患处
家庭常备|mask|医用外科口罩|50只|19.9||日常防护|佩戴时盖住口鼻，每4小时更换
家庭常备|thermometer|电子体温计|1支|29||体温测量|置于腋下，听到提示音后读数
家庭常备|plaster|云香膏贴|8贴|26||腰腿酸痛,跌打损伤|贴于患处，一日1贴
营养补充|vitamin|维生素C片|100片|15||维生素C缺乏|口服，一次1片，一日1次
营养补充|calcium|碳酸钙D3片|60片|46||骨质疏松,钙缺乏|口服，一次1片，一日1次`

export const medicines: DemoMedicine[] = lines
  .trim()
  .split('\n')
  .map((line, index) => {
    const [group = '', picture = '', name = '', contents = '', price = '', prescription = '', tags = '', dosage = ''] = line.split('|')
    return {
      picture,
      name: `${name} ${contents}`,
      group,
      price: Number(price),
      needsPrescription: prescription === '处方',
      tags: tags.split(','),
      insert: {
        indications: `用于${tags.replaceAll(',', '、')}。`,
        dosage: `${dosage}。`,
        storage: '密封，置阴凉干燥处。',
        ingredients: `本品主要成份为${name.replace(/(缓释|肠溶)?(胶囊|片|颗粒|散|软膏|滴眼液|粉)$/, '')}。`,
        appearance: '本品外观完整，色泽均匀。',
        sideEffects: '偶见轻微不适，停用后可自行消失。',
        contraindications: '对本品任一成份过敏者禁用。',
        precautions: '儿童须在成人监护下使用；孕妇及哺乳期妇女请遵医嘱。',
        drugInteractions: '如与其他药物同时使用，请咨询医师或药师。',
        specification: contents,
        packaging: `每盒${contents}`,
        shelfLife: '24个月',
        approvalNumber: `演示准字H${String(20260001 + index)}`,
        manufacturer: '演示制药有限公司',
      },
    }
  })

/** The illnesses that users can search for and add. */
export const illnesses = [
  ...new Set([
    ...medicines.flatMap(({ tags }) => tags),
    ...'糖尿病 哮喘 恶性肿瘤 高血压 低血压 高血脂 痛风 胃炎 慢性胃炎 肠炎 便秘 消化不良 肺炎 肺结核 咽炎 鼻炎 湿疹 皮炎 带状疱疹 痤疮 贫血 甲状腺功能亢进 甲状腺功能减退 冠状动脉粥样硬化 心律失常 脑梗死 偏头痛 失眠 抑郁症 焦虑症 癫痫 类风湿关节炎 骨关节炎 颈椎病 腰椎间盘突出 前列腺增生 肾结石 膀胱炎 青光眼 白内障 结膜炎 乙型肝炎 脂肪肝 胆囊炎 痔疮 月经不调 手足口病 水痘'.split(
      ' ',
    ),
  ]),
]
