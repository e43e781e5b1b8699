/** Courier companies and the states of parcels, as the express service codes them. */

/** Codes with their companies' names. */
const names: Record<string, string> = {
  yuantong: '圆通速递',
  jtexpress: '极兔速递',
  zhongtong: '中通快递',
  shentong: '申通快递',
  yunda: '韵达快递',
  shunfeng: '顺丰速运',
  youzhengguonei: '邮政快递包裹',
  jd: '京东物流',
  ems: 'EMS',
  debangkuaidi: '德邦快递',
  danniao: '菜鸟速递',
  cainiaozhisong: '菜鸟速递',
  youzhengdsbk: '邮政电商标快',
  zhimakaimen: '芝麻开门',
  youzhengbk: '邮政标准快递',
  zhongtongkuaiyun: '中通快运',
  debangwuliu: '德邦物流',
  kuayue: '跨越速运',
  annengwuliu: '安能快运',
  shunfengkuaiyun: '顺丰快运',
  baishiwuliu: '百世快运',
  jingdongkuaiyun: '京东快运',
  sxjdfreight: '顺心捷达',
  yundakuaiyun: '韵达快运',
  zhongtongguoji: '中通国际',
  jiayunmeiwuliu: '加运美',
  youshuwuliu: '优速',
  xinfengwuliu: '信丰物流',
  subida: '速必达',
  annto: '安得物流',
  yimidida: '壹米滴答',
  lianhaowuliu: '联昊通',
  pingandatengfei: '平安达腾飞',
  zhaijisong: '宅急送',
  dhl: 'DHL-中国件',
  ecmscn: '易客满',
  fedex: 'FedEx-国际件',
  jinguangsudikuaijian: '京广速递',
  upsen: 'UPS-全球件',
  zhongyouex: '众邮快递',
  ups: 'UPS',
  huitongkuaidi: '百世快递',
  usps: 'USPS',
  tnt: 'TNT',
  dpd: 'DPD',
  shenghuiwuliu: '盛辉物流',
  yw56: '燕文物流',
  aliexpress: '无忧物流',
  ocs: 'OCS',
  jiajiwuliu: '佳吉物流',
  zhongtiewuliu: '中铁物流',
  emsguoji: 'EMS-国际件',
  aae: 'AAE全球专递',
  jiayiwuliu: '佳怡物流',
  shunfenghk: '顺丰-中国香港',
  shunfengnl: '顺丰-荷兰',
  tiantian: '天天快递',
  huahanwuliu: '华翰物流',
  gls: 'GLS',
  aramex: 'Aramex',
  rufengda: '如风达',
  tiandihuayu: '天地华宇',
  zhongyouwuliu: '中邮物流',
  kuaijiesudi: '快捷速递',
  hengluwuliu: '恒路物流',
  huolalawuliu: '货拉拉物流',
  guangdongyouzhengwuliu: '广东邮政',
  jtexpresseg: '极兔速递-埃及',
  suer: '速尔快递',
  wanjiawuliu: '万家物流',
  yuanchengwuliu: '远成物流',
  fedexus: 'FedEx-美国件',
  quanritongkuaidi: '全日通快递',
  feikangda: '飞康达',
  quanfengkuaidi: '全峰快递',
  xinning: '新宁物流',
  yafengsudi: '亚风速递',
  dayangwuliu: '大洋物流',
  gongsuda: '共速达',
  hkpost: '香港邮政',
  mingliangwuliu: '明亮物流',
  brunei: '文莱邮政',
  huangmajia: '黄马甲',
  huaqikuaiyun: '华企快运',
  jcex: '佳成快递',
  zhongtianwanyun: '中天万运',
  fedexuk: 'FedEx-英国件',
  fiji: '斐济邮政',
  haihongwangsong: '山东海红',
  azerbaijan: '阿塞拜疆邮政',
  bahrain: '巴林邮政',
  benin: '贝宁邮政',
  bhutan: '不丹邮政',
  emirates: '阿联酋(Emirates Post)',
  emiratesen: '阿联酋(Emirates Post)',
  emonitoring: '波兰小包(Poczta Polska)',
  emonitoringen: '波兰小包(Poczta Polska)',
  guyana: '圭亚那邮政',
  hungary: '匈牙利邮政',
  iceland: '冰岛邮政',
  india: '印度邮政',
  indonesia: '印尼邮政',
  kenya: '肯尼亚邮政',
  kerrythailand: 'Kerry Express-泰国',
  kerrythailanden: 'Kerry Express-泰国',
  koreapostkr: '韩国邮政',
  latvia: '拉脱维亚(Latvijas Pasts)',
  latviaen: '拉脱维亚(Latvijas Pasts)',
  luxembourg: '卢森堡(Luxembourg Post)',
  luxembourgde: '卢森堡(Luxembourg Post)',
  luxembourgfr: '卢森堡(Luxembourg Post)',
  macao: '澳门邮政',
  macedonia: '马其顿邮政',
  malta: '马耳他邮政',
  mauritius: '毛里求斯邮政',
  mexico: '墨西哥邮政',
  moldova: '摩尔多瓦邮政',
  oman: '阿曼邮政',
  pakistan: '巴基斯坦邮政',
  panama: '巴拿马邮政',
  paraguay: '巴拉圭邮政',
  portugalctt: '葡萄牙（Portugal CTT）',
  portugalctten: '葡萄牙（Portugal CTT）',
  ruidianyouzheng: '瑞典（Sweden Post）',
  ruidianyouzhengen: '瑞典（Sweden Post）',
  rwanda: '卢旺达邮政',
  singpost: '新加坡邮政',
  slovenia: '斯洛文尼亚邮政',
  tanzania: '坦桑尼亚邮政',
  thailand: '泰国邮政',
  togo: '多哥邮政',
  yundaasia: '韵达亚洲件',
  yundaexus: '韵达美国件',
}

/** Further companies go by their codes: "glsitaly" shows as "Glsitaly", "jlwuliu" as "Jl物流". */
const codes = new Set(
  `
  suteng savor disifang fedexcn exfresh rrs dhlen huisenky ztky baishiguoji timelytitan stosolution ewe longjun
  zhuanyunsifang yuxinwuliu youzhengguoji zhaijibian synship yangbaoguo ane66 sut56 shpost suning dpdgermany
  japanposten shunchangguoji jindawuliu baitengwuliu qhxyyg shunfenglengyun doortodoor hd wherexpess ftd rokin
  chinapost tnten kingfreight xjdaishu nsf cosco sagawa sunjex inpostysd sfwl emsbg arkexpress yuantongguoji
  fujisuyun tnjex emswuliu tzky yuananda viechina jumstc anjie88 dekuncn szshihuatong56 taijin ztocc sja56 tykd
  zhengyikuaidi gotoubi hnydl56 anxl sanhuwuliu jgwl xiaomiwuliu btexpress lotteglogis sanzhi56 meiquick suyoda
  gdkjk56 ilogen manwah guexp banma hnht56 cht361 cccc58 com1express japanpost sdyonghui56 lnet jxad56 yaoqi adapost
  datianwuliu gaotian56 goex auexpress lanjunsuyun 100mexpress signedexpress xyjexpress zhongsukuaidi sendtochina
  sypost yzswuliu ltexp jialidatong gaotieex ydhex ckeex zy100 fenghuangkuaidi zlink dadaoex tcat usa7ex newsway
  leshines swishipus ucs xgdd56 quantong56 parcelforce tianma excocotree la911 sgxpress superb lbt56 ganzhongnengda
  lianbangkuaidi ubuy auod emsinten htongexpress jiaxianwuliu gdjida56 postnl shenjun ctoexp xiangyuwl56 ztwlgyl boxc
  hxlinc sundarexpress dhluk dongjun nantianwuliu erqianjia56 fardarww ccd haoxiangwuliu unitedex dfwl gooday365
  lhexpressus worldex wtdchina youyou ztcce epanex yuandun jixianda wtgyl yousutongda ji interjz ftky365 canpost hrex
  chinastarlogistics aotsd chinapostcb csuivi dhlde ndwl anjiekuaidi auspost spring56 baifudongfang hotwms rongyu
  xdexpress jsdky bjemstckj postserv sxexpress wondersyd yujiawl dpduk yuejiutong heibaowuliu tongshengwj heimao56
  ttkeurope valueway bht jtexpresssg dragonfe stonewzealand shunjieda szeum tongshunda yuntrack lbc56 nzzto zsda56
  caifengwl jingleexpressx qexpress sinoex tengdawl ueq anxindakuaixi changwooair httx56 itaoexpress kejie lite56 coe
  global99 hdcexpress htexpress jiujiuwl tstexp cfss concare exsuda fastgoexpress hermes tmwexpress weitepai
  cjkoreaexpress jscpl qbexpress szclyc wfsywuliu a2u chukou1 est365 feikuaida nlebv polarexpress stoexpress uszcn
  yaofeikuaidi ashsh biaojikuaidi kangrun lizhan longcps trakpak ubonex dyexpress fanqiu hengbang jiachenexpress
  khzto passerbyaexpress tianyancha crazyexpress minghangkuaidi pjbest quanxintong wxyuanhui yzntsy chronopostport
  ft56 hanjin highsince juding purolator sd138 sdto xynyc airgtc beckygo dhlhk kerrytj kuaijiewuliu lx56 oneexpress
  bsht chuanxiwuliu colissimo hengrui56 hgy56 hkems hnssd56 jtexpressae pdstow yuansuhy cdxinchen56 chllog disifangus
  fedroad gxwl huif56 jiuyescm quanyikuaidi sdsy888 shangqiao56 sihiexpress tcxfx tjkjwl xlobo yuanfeihangwuliu
  1ziton boyol changjiang dsukuaidi dybservice koalaexp orangeconnex royalmail santaisudi yjs zhongji asendia
  baishiyp belgiumpost city56 cnspeedster ealceair emsen qinling riyuwuliu royal shipgce sunspeedy tntitaly youjia
  360lion anlexpress cyxfx di5pll gfdwuliu lixunwuliu lntjs luyao quansu yujtong efspost euasia haiwaihuanqiu
  hongpinwuliu italiane runbail wanjiatong wxgbwl yztex bangsongwuliu dpex jdiex nipponexpress pengyuntong qesd
  quantium xqd4000711238 ycgky zhongkuai blex56 chronopostfra chronopostfren cpsair easyexpress fastzt gdqwwl hangjia
  hjwl hkglobalsea huanqiuabc jiacheng jieanda jinchengwuliu jingshun koreapost ksudi kuaidawuliu lbex lianyu
  newzealand nuokelai pinxinkuaidi stkd szyudawl tjlyz56 wjkwl yodel zhongxinda abf anmin56 chinaicip
  chszhonghuanguoji cjqy czwlyn dhlecommerce dpdpoland emms flashexpressen gdex hkhuaguang hkposten hnqst
  huaxiahuoyun ibuy8 kuaika luckyexpress rrskx sczpds shlindao shunjiefengda stwles sujievip szdpex szyouzheng taimek
  wln xiangteng xsrd yizhengdasuyun yourscm ytchengnuoda zhonghuan adaexpress adp agopost amazonuk asendiausa bdatong
  beebird benteng buyer1688 buytong caledonia canpar ceva dande56 dfglobalex dpexen dushisc ecmsglobal estafeta
  eteenlog fbkd feibaokuaidi goldjet gts guangdongtonglu gzanjcwl hltop hnfywl hywuliu hzdr jssdt56 kcs kfwnet
  lahuoex landmarkglobal ldxpres lianbangkuaidien lianyun lijisong lmfex lsexpress mapleexpress mlw nmhuahe peex
  peixingwuliu pfcexpress ppsuyun scglogistics shanhuodidi shuanghe shunbang smwfloor sutongst tollpriority wexpress
  wlkgo wuyuansudi xflt56 xhf56 xlair xsb56 yhtlogistics yiex yijiangky yitongda ytky168 yuefengwuliu yulin zhiguil
  zsky123 zsmhwl zteexpress ztong aaacooper adsone ajexpress aland amazoncnorder anjiatongcheng anjiexin56 astexpress
  austa belpost bester botspost bpostinter brt cambodia cdek ceskaposta chengji chengtong chuangyi ckexpress
  cllexpress cnair cnpex correos crhmd dechuangwuliu dfpost dianyi didasuyun donghanwl efs england estes eupackage
  europeanecom farlogistis fastway flyway gaticn ge2d haidaibao haimengsudi hermesworld hexinexpress hhair56 hlpgyl
  hnyqf hpexpress hyytes jcsuda jdexpressusa jet jiajiawl jiajikuaidi jieborne jmguoxun koreapostcn krtao
  lanbiaokuaidi lc56 lingsong longlangkuaidi ltparcel luben malaysiaems malaysiapost mangguo meiguokuaidi meitai
  meixi mosuda mrw njhaobo nuoyaao ontrac overseaex parcelforcecn pochta postnlcn ptt pzhjst qhxykd quanjitong
  renrenex rensu56 rjtcsd serbia sfift shangda shenganwuliu shiligyl shiyunkuaidi sinoairinex skynet southafrican
  speeda speedoex sucmj suijiawuliu sutonghongda sxhongmajia takesend tlky vietnam wanliwuliu watt winit wuliuky
  wxjzwl xinyu xunsuexpress yoseus youlai youyibang ysexpress yuanzhijiecheng zf365 zhonghongwl zhongjiwuliu
  zhdiankuaiyun zhuoshikuaiyun zsgjky ztjieda 139express 13ten 168express 17feia 17post56 17postservice 1dlexpress
  1express 1hcang 1shida 2eziymy 2go 4cus 51aoyue 666post 7eleven 816kf 8256ru 8dt 99minutos abs abxexpress_my
  acilogistix acommerce acscourier adicional adico adiexpress adlerlogi afghan agility ahdf ahgbwl ahkbps air21
  airpak airtrans airwingsindia aitworldwide ajex ajlogistics al8856 albania alfatrex algeria allekurier
  alliedexpress alljoylogistics allstar56 alog alphafast amazon amazon_fba_swiship amazonin amazonit ambroexpress
  amsegroup andorrapost anicamboxexpress anjun_logistics anposten anserx anshidi anteparcel anteraja antillespost
  aolau aosu apc apgecommerce aplus100 araskargo arc ariesfar arrowxl artlogexpress aruba asendiade asendiahk
  asendiauk asetr asiafly asmspain asyadexpress attskybox atuhoraexpress auadexpress auex ausexpress austria autw
  auvexpress averittexpress axexpress axlehire ayh56 babru bangladeshpost baoxianda bazirim bbeex bcwelt bdcgcc
  bdmnet bee001 beeexpress beiou belize belizepost benniao bermudapost bestfulfill bestmy bestvn betterlife
  bettertrucks bflg bhposta birdsystem bjlgyt bjqywl bjshomedelivery bjxsrd bjytsywl bljt56 bluecare bluedart
  bluestreak bmwlgj bmxps bnexp bohei bolivia bombinoexpress bondscouriers borderexpress borderguru bosind bosta
  bphchina bqcwl br1express brazilposten bridgeexpress briems bring bsiscm btdair btexp buffaloex buffaloexza
  bulgarian burundipost buylogic caboverdepost cacc cacesapostal camekong campbellsexpress campost canadaposteway
  canhold canpostfr cargolux cargus carryflap cbl cbl_logistica cbllogistics cbo56 cbtsd cd3fwl cdjx56 cdl celdt
  celeritas cess cevalogistics cex cgsexpress changyousudi chaoyun chengda chengfeng chengning chengyangex chile
  chinaqingguan chinarussia56 chinasqk chinatzx chnexp choicexp chunfai chunilps cirroparcel cititrans citylink
  citymail citysprint cjcentury cjdropshipping cjpacket clevylinks cloudlogistics365 cmkexpress cnausu cncexp
  cndexpress cneulogistics cnexps cnilink cnup colicoli colipu colisprive collectplus collivery colombia colombiapost
  comethellas comettech comexpress conway coolrunner coordinadora corporatecouriers correios correo correoargentino
  correosdees correosexpress cosex cosmeticsnow courant courierexe courierit courierpost couriersplease cpex
  cxingcheng csdexpress cseru csxss ctcexpress cttexpress cubapost cubyn cuckooexpress cxchk cyexpress cypruspost
  dachser daipost dao365 dasu dawnwing dayonetrack dayross dbschenker dcs ddexpress dealersend dealfy decnlh deksu
  delcart delhivery deliverystations dellin delnext deltec deployeg desworks deutschepost dflogis dgtransporte
  dhlactive dhlbenelux dhles dhlfr dhlglobalmail dhlink dhllogistics dhlnetherlands dhlpoland dindon dingdong
  directlink disifangau djibouti dlvd dmlexpress dmmnetwork donghong doragate dotzot dpd_ireland dpdat dpdbe dpdch
  dpdcz dpdfr dpdgr dpdhk dpdhr dpdnl dpdpt dpdro dpdru dpdsk dpe_express dpeza dpxexpress dreevo drivehailify
  driverfastgo dropshipman dsv dt8ang dtd dtdcindia duxiuexp dwz56 dxdelivery dyjexp dylt earlybird easymail ebowxp
  ecallturn ecan ecargo ecelogistics ecfirstclass echo ecomexpress ecommercekz ecoscooting ecotransite ecpostchina
  ecuador edaeuexpress edragon efwtrack egyexpress egypt egyptexpress ekart elianpostindex elian elitebio
  elogluxembourg elsalvadorpost elta eltahell emileps empsexpress emsluqu emssouthafrica emsukraine emsukrainecn
  envialia eparcelhr eparcelus epgshipping epost epspost equick_cn eretaillogistics eripostal eshippinggateway
  eshunda esnadexpress espeedpost espost estafetausa ethiopia etong etotal etowertech etrak etscp etsexpress eucnrail
  eucpost euexpress euguoji eurodis europe8 eusacn everwellmarine evri exapaq exbtr exelot expeditors explorer56
  express2global expresscourier expressdy expresslj expressone expressplus eyoupost ezhuanyuan fafalux famiport
  fandaguoji fangdi56 fanyukuaidi fargoodexpress faroeislandspost fasthorseau fasthouseus fastontime fastrakservices
  fastway_nz fastway_za fdmlogistics fds fedexpl fedexukcn feihukuaidi fengyee fercam ferryboatlogistics fetchr
  fietskoeriers finland firstflight firstline56 firstlogistics firstmile fishpost flashexpress flashexpressph
  fleetopticsinc flexport flextock flowerkd flysman flytexpress fodel fourpxus fox fragt frayun freakyquick
  freightquote fswuliu716 ftlexpress fujexp fulfillmen fzrexp gaopost gatien gatikwe gdct56 gdrz58 gdwse gdxp gdyhwl
  geisgroup geispl gelexpress geodis georgianpost geswl gexpress ghanapost ghl ghtexpress giaohangnhanh gibraltar
  giztix gjwl globalleader globalrouters globaltracktrace globegisticsinc glscanada glscz glshr glsitaly glspakete
  glspl glssk glsspain glsus gml gofly gofoexpress goglobalpost gogox gojavas goodexpress goswift gotofreight grab
  grandslamexpress greenland greenlandpost grivertek grupoampm gscq365 gslexpress gsm gsous gti56 gttexpress
  guangdongyongbang guangyy56 guanting guatemalapost guernsey guoeryue guoshunda guosong gvpexpress gwworld gyjjwl
  gzbtygj gzxdgyl gzxingcheng h66 haihongmmb haixingqiao haizhongzhuanyun handboy hanfengjl hangrui hangyu hanxin
  hanxuan haypost hctexpress hellmann helthjem hepsijet hermes_de hermesborderguru hgzx hhjy56 hhyexpress highway
  hilife hivewms hjs hjyt56 hkdexpress hkeex hkkerryexpress hlyex hmus hnfy hnzqwl holisollogistics homecourier
  honamlogis honduras hongbeixin honghua hongjie hongyunfa56 hongywl honold houndexpress hoyangexpress hplogistics
  hqtd hrbguoo hrbsydrd hrbzykd hre hrparcel hrvatska hsdex hsdexpress hsgtsd ht22 htkjwl huada huandonglg huanqiu
  huaxiexpress huayuex hubologistics huidaexpress huilin56 huilogistics huiqiangkuaidi humpline hunterexpress huoban
  hutongwuliu hyeship hyk hzchgj hzpl ibcourier icscourier idada idexpress idslogistik iepost iex igcaexpress ikyi
  ilinexpress ilyang imexglobal imile imlb2c indonesiapost indopaket inposdom inpost_paczkomaty intelcom interlink
  internetexpress interparcel iparcel iquickfish iran israelpost isunnyway italysad ixpress iyoungspeed jamaicapost
  jancoecommerce jancoexpress janio jayeek jayonexpress jcexpress jchexp jcwexpress jdpplus jerseypost jetexpresseg
  jetexpressgroup jetexpresszh jetship jetstarexp jetzh jhx56 jiajiatong56 jiayouexp jiazhoumao jieshitong jiguang
  jinduan jinyuekuaidi jisukd jiuyicn jixiangyouau jjx888 jne jnet joeyco joomlogistics jordan joyingbox jpsgjwl
  jsexp jtexpressbr jtexpressmx jtexpressmy jtexpressph jtexpressth jtexpressvn jtotc jumia jumsz junfengguoji
  jusdasr juwu juxiex juzhongda jxfex kahaexpress kaigenlogistics kajie kangaroo kart2door kawa kazpost kdexp
  kerryecommerce kerryexpressvn kerrytec kerrytransport keypon kgmhub kingruns kingtrans kjy kn koali komonexpress
  kuaiyan kuajingyihao kuehne kuehnenagel kunyiyc kunyoung kurasi kuwaitpost kwe kwt56 kxda kylm360 kyrgyzpost
  lanhukuaidi lanqichuhai lao laposte lapostemonaco lasership lasy56 latamyou lazada lb56 lbbk lbexps ldlog ldzy168
  leader609 ledaexpress ledaowuliu ledii legionexp leopard leopardschina lesoon lesotho letseml lexship lfexpress
  libanpost liccarditrasporti liechtensteinpost liefergruen lietuvospost lineclear lineone linex lionparcel lishi
  liujiashen lmparcel loadbugs logisters logisticacanaria logistics lonestar longbiao56 longfx longvast loomisexpress
  lpexpress lubang56 luckyfastex lundao lutong luzun lwe lxwlgyl madrooex maersk mailamericas mailongdy mainfreight
  maldivespost maratrack mascourierservice matdespatch matkahuolto maxcellents maxeedexpress mcexpress mchy mcih mecs
  med56 meest meestgroup meibang meidaexpress mengyuan56 merage mexicodenda mhafly mhgjexpress mhsy milkyway miuson
  mkdexpress mmlogi mol mondialrelay mongolpost montenegro morelink56 morocco movin mtlogistik mxe56 mxpress2u
  myaustrianpost mydidadi myhermes myhes myib myjamexpress mykn mylerz mypostonline mz56 mzlyuanhao nacex nalexpress
  namibia nandan nanjingwoyuan naqel nationex nationwide2u nbhtt nebuex nederlandpost nepalpost networkcourier
  newaytransport newgistics nexive nezhasuyun nhans nicaraguapost nigerianpost nightline ninjavan ninjavanmy
  ninjavanph ninjavanth ninjaxpress niuzaiexpress njfeibao njhzlh nle nokcourier norsk_global northline novaposhta
  noxnighttime ntlogistics ntlsgj nuvoex nxtwuliu nyk nzcouriers ocaargen ocpost ocsindia ocsworldwide ofo56
  ogilogistic olddominion omgoexpress omni2 omniparcel omniva oneworldexpress opek opex orangeds orlenpaczka
  osmworldwide oulalaexpress overnitenet overseasfrems overseaslogistics packeta packfleet packlink panasiachina
  pandionpro pandulogistics parcel100 parcel2go parcelchina parcelexpress parcelled parcelport parknparcel
  passportshipping passtheparcel paxel paxelen pcaexpress pcfcorp pcwl56 peisihuoyunkuaidi pengyuanexpress peppaship
  perfectservice peru pesto pflogistics phlpost pickrr pickupp piggyship pinsuxinda pioneer pitneybowes pittohio
  pkdexpress pmt0704be polarisexpress ponyexpress portugalseur posindonesia posta postabezhranic postaplus
  postdanmarken postenab postennorge postex posthaste postnlchina postnlpacle postnord postone postpng pressiode
  primamulticipta promeddel ptsexpress pyexpress qdants qhtchina qianli qichen qinyuan qiyue qlinyun qpost qskdyxgs
  quanchuan56 quansutong quickwaysc quiken qulaitech qwintry qxpress qyexp qzx56 r2slogistics raben rafph raiderex
  ramgroup_za rapidocargoeg rct56 redchains redexpress redpack redur redur_es relex renyi republic rhenus rhtexpress
  rjexpress rl_carriers rlgaus roadbull romanian royalshipments rpx rpxid rpxonline rrdonnelley rrthk rrts
  runhengfeng ruston rzyexpress safexpress sagawaen saialtl saiaodimmb saicheng sailpost salvador sameday samoa
  sanle56 sanmarinopost sanshengco sanstar sapexpress saudipost scaexpress sccod sccs scgexpress scic scsujiada
  scxingcheng sdhscm sdkexpress sedel seino sekologistics sendex sending sendinglog sendle seur seychellespost sfau
  sfc sfcservice sfydexpress sgtwl sh9156 shadowfax shallexp shanda56 shangcheng shangfang56 shanghaiwujiangmmb
  shangtuguoji shanxijianhua shaoke shbwch shd56 shengtongscm shenma shiningexpress shipa shipblu shipbyace shipeag
  shipentegra shipgreyhound shippit shipsoho shipwizmo shlexp shopeexpress showl shpostwish shreeanjanicourier
  shreemahabaliexpress shreemaruti shunyanwl shwise shxwl sicepat siodemka sixroad sjkd sjtsz skr56 skuare
  skyexpresseg skynetmalaysia skynetworldwide skypost skypostal slovak slpost smartcat smartr smooth smsaexpress
  sofast56 sogetras solidlogistics solomon sonapost sooeasy southamericapost specialisedfreight speedaf speedafcncn
  speedeedelivery speedegypt speedex speedpost speedx speedy splexpress spoton spring sprint sprintpack spsr spssro
  spxph spxvn srekorea ssd staky stallionexpress starex starglobal starlinksme startrack starwish staryvr
  stepforwardfs stlucia straightship subaoex sucheng suchi8 sudapost sufengkuaidi sumxpress suneng superoz superton
  supinexpress surpost svgpost swaziland swiship swishipau swishipca swishipde swishipes swishipfr swishipit
  swishipjp swisspost swisspostcn szac56 szendex szjdy szlinkexpress szpago szsjtwl szty56 szxpwl szzss talabat
  taoplus taote taqbinhk taqbinmy tarrive tascourier tawssil taxydromiki tcixps tcxbthai teamglobalexp teapost
  tfmxpress tfs906 thabitlogistics thebluebhellcouriers thecourierguy tianchenwuliu tianxiang tianyun tianzong tiki
  tinghaowl tipsa tirupati tkkit tmg tmmexpress tntau tntclick tntfr tntpostcn tntuk tobkk tongapost tongdaxing
  tonghetianxia topshey topspeedex toptrans tpcindia tpdex tql trackoncourier trackparcel trackyourparcel
  transkargologistics transporter trendingtimes trunkrs ttsucha tunisia tunisiapost turbo turtle tuvalupost tyjdwly
  tzgjw ubismartparcel ubuylogi ubx udel uds56 uex uexiex ufelix uganda ugoexpress uhi ukmail ukraine ukrpostcn
  uluckex uniexpress unioncourier uniteddelivery unitedexpress unline uparcel upsfreight upsmailinno upu urbanfox
  urvaam usasueexpress uscbexpress uskyexpress uspeedex uspscn utaoscm utec uvan56 uzbekistan uzbekistanems
  vanjexpress vanuatu vctrans venipak viettelpost viewider vipexpress vnpost voo vovalogistics vps wadily wahana
  walkerstransport wanbexpress wandougongzhu wanlijinxiu wanyuyuntong wassalnow wcxex wdm weareprocarrier weaship
  wedel wedepot wedologistics welogistics wenjiesudi weworldexpress wexsu whatsship whistl wingsing winlinklogistics
  wiseloads wishpost wlfast wlwex wmgdelivery wmycc wndirect wooolink worldshipgd worldwidelogistics wotu wowexpress
  wpost56 wtdex wto56kj wwwexpress wxolys wyngsmy xdelogistics xdpuk xendph xhongda56 xianglongyuntong xilaikd
  xingsuexp xingyuankuaidi xingyunyi xinmengcheng xinyan xinyuda xiongda xiongjiu168 xipost xiyoug xmlxswl
  xpertdelivery xpoweb xpressbees xqkjwl xru xsexp xtl xunxuan xyb2b xyslogistics yakit yanjingj yatfai ybdexpress
  ycgglobal ydex ydexp ydglobe ydl56 yemen yibangwuliu yidatong yidazhuanyun yidihui yidingmu yihangmall yikonn
  yilingsuyun yilongex yilufawl yingchao yingnuo yinjiesudi yiouzhou yiqisong yishunhang yisong yixiang yjhgo ykouan
  ylexp ylkswl ylscm youban ysdpost ystsd yuanhhk yue777 yufeng yunguo56 yurticikargo yusen yutengguoji ywbzexpress
  yxilogistics yyexp yyexpress yyqc56 yzex yzk56 z1express zajilship zampost zbhy56 zeleris zesexpress zfex56 zgtux
  zhaojin zhdwl zhilianda zhitengwuliu zhonganhuoyun zhonghuanus zhpex zhuoqingwl zimlogistics zimpost zippyexpress
  zisone zjcy56 zjd123 zjgj56 zlwww zmcexpress zmetaport ztsdu zufall zyouexpress zyzoom
`
    .trim()
    .split(/\s+/),
)

/**
 * Each row pairs the tail of a code with the text shown in its place. The Chinese texts join the
 * stem directly, while the Latin ones bring their own leading space: "fujisuyun" gives "Fuji速运",
 * and "sypost" gives "Sy Post". The first row that fits wins. At present no ending is the tail of
 * another, so no code can fit two rows and their order is free. That changes if a shorter tail is
 * added: "yun" would have to stand below "kuaiyun" and "suyun", or it would take their codes and
 * leave "Fujisu" as the stem.
 */
const endings: [code: string, name: string][] = [
  ['kuaiyun', '快运'],
  ['kuaidi', '快递'],
  ['wuliu', '物流'],
  ['sudi', '速递'],
  ['suyun', '速运'],
  ['guoji', '国际'],
  ['post', ' Post'],
  ['express', ' Express'],
  ['logistics', ' Logistics'],
]

/**
 * Builds a readable name in three steps: find a known ending, cut it off and turn underscores into
 * spaces, then raise the first letter and add the text for the ending. It does not check that the
 * company exists, and would turn "abcwuliu" into "Abc物流" just as readily, so `courierCompanyName`
 * calls it only after finding the code in `codes`. Companies whose proper name cannot be derived
 * in this way belong in `names`, which is asked first. For a given code the result depends on
 * nothing but `endings`.
 */
function nameFromCode(code: string): string {
  // The second condition keeps a code that is nothing but an ending. "logistics" stands in `codes`
  // by itself: without the condition its stem would be empty and the result would be " Logistics"
  // with a space in front; with it, no row fits and the whole word is kept as "Logistics". When no
  // row fits, `find` gives undefined, the empty array takes its place, and both defaults apply, so
  // the steps below work with empty strings and need no branch of their own. The match heeds upper
  // and lower case and looks only at the end: "abxexpress_my" has no ending here, although
  // "express" stands inside it.
  const [ending = '', name = ''] = endings.find(([end]) => code.endsWith(end) && code !== end) ?? []
  // The end of the cut is counted from the full length because the ending may be empty. For
  // "zhengyikuaidi" it is 13 - 6 = 7, which leaves "zhengyi"; without an ending it is the whole
  // length and nothing is lost. The shorter `slice(0, -ending.length)` would fail there: minus
  // zero counts as zero, and the stem would come out empty. Underscores are replaced throughout,
  // not just the first one, since a code may hold several: "amazon_fba_swiship" becomes "amazon
  // fba swiship".
  const stem = code.slice(0, code.length - ending.length).replaceAll('_', ' ')
  // Only the first character of the stem is raised, so later words stay small: "dpd_ireland" shows
  // as "Dpd ireland". A digit has no upper case and passes unchanged, so "1express" becomes "1
  // Express" and "360lion" stays as it is. Nothing is put between stem and ending here, because
  // the texts in `endings` already carry a space where one is wanted; adding another would split
  // the Chinese names and double the gap in the Latin ones. With no ending, `name` is empty and
  // adds nothing.
  return stem.charAt(0).toUpperCase() + stem.slice(1) + name
}

/** The name of a courier company; the code must be written exactly as in the table. */
export function courierCompanyName(code?: string | null): string {
  // Undefined, null and the empty string all end here, which also leaves `code` as a plain string
  // for the two lookups below. The text is the same as for an unknown code, so a caller cannot
  // tell from the result whether the code was absent or merely not listed; it has to look at the
  // code itself for that. The result is a text to show in every case, and callers need no fallback
  // of their own.
  if (!code) return '暂无数据'
  // Asks for the table's own keys, because a plain object also inherits members.
  // `names['constructor']` would find a function, and the page would get that instead of a text;
  // with this test such a code goes on to the next line and ends as unknown. The table comes
  // before `codes`, so a code entered in both shows its written name and not the derived one. To
  // give a company a better name it is enough to add it to `names`. The exclamation mark only
  // speaks to the compiler, which does not conclude from `hasOwn` that the entry is there; it
  // checks nothing at run time.
  if (Object.hasOwn(names, code)) return names[code]!
  // Membership is tested before a name is built, so an unlisted code is not dressed up as a
  // company: "fujisuyun" is listed and gives "Fuji速运", while "abcsuyun" gives the text for no
  // data, although its ending is known. The set is built once, when the module loads, and each
  // call is a single lookup however long the list grows. A code written twice in the list does no
  // harm, since a set keeps it once. New codes need only white space around them; line breaks and
  // order have no meaning.
  return codes.has(code) ? nameFromCode(code) : '暂无数据'
}

/**
 * The texts that `traceStateInfo` returns for one state. Both are filled even for a number that is
 * not in the table, so a caller can show them without testing for null. For a known state the
 * caller receives the very object held in `traceStates`, not a copy: changing a field would change
 * that state's text for every later call. Treat it as read-only, and spread it into a new object
 * if a page needs a variant.
 */
export interface TraceState {
  /**
   * The short label of the state. It is meant for reading and not for decisions, as some labels
   * are very close: 14 is 拒签 and 203 is 拒收, 401 is 已销单 and 210 is 销单. Code that must act on a
   * state should compare its number, which also survives a change of wording here.
   */
  name: string
  /**
   * The longer wording, which sets apart states whose labels look alike. For 203 it adds that the
   * sender has yet to confirm the refusal, which the label 拒收 alone does not tell; for 304 it says
   * that the parcel was taken out of a locker or station, where 501 says that it was put in. It
   * holds fixed text only, with no place or time of the particular parcel.
   */
  detail: string
}

/**
 * The rows are grouped for the reader, a broad state followed by its finer ones: 2 is 疑难, and 201
 * to 210 say what the difficulty is. Mind that 1001 to 1003 belong to 0, in transit, and not to 1.
 * The lookup knows nothing of these groups: 205 is found by its own row, and an unlisted 211 would
 * give the unknown state rather than fall back to 2. Zero is a real state, so it must not be
 * tested for truth before the lookup. A Map compares without converting, so the string "3" does
 * not find 3, and the key type `unknown` brings no warning about it.
 */
const traceStates = new Map<unknown, TraceState>([
  [1, { name: '揽收', detail: '快件揽件' }],
  [101, { name: '已下单', detail: '已经下快件单' }],
  [102, { name: '待揽收', detail: '待快递公司揽收' }],
  [103, { name: '已揽收', detail: '快递公司已经揽收' }],
  [0, { name: '在途', detail: '快件在途中' }],
  [1001, { name: '到达派件城市', detail: '快件到达收件人城市' }],
  [1002, { name: '干线', detail: '快件处于运输过程中' }],
  [1003, { name: '转递', detail: '快件发往到新的收件地址' }],
  [5, { name: '派件', detail: '快件正在派件' }],
  [501, { name: '投柜或驿站', detail: '快件已经投递到快递柜或者快递驿站' }],
  [3, { name: '签收', detail: '快件已签收' }],
  [301, { name: '本人签收', detail: '收件人正常签收' }],
  [302, { name: '派件异常后签收', detail: '快件显示派件异常，但后续正常签收' }],
  [303, { name: '代签', detail: '快件已被代签' }],
  [304, { name: '投柜或站签收', detail: '快件已从快递柜或者驿站取出签收' }],
  [6, { name: '退回', detail: '快件正处于返回发货人的途中' }],
  [4, { name: '退签', detail: '此快件单已退签' }],
  [401, { name: '已销单', detail: '此快件单已撤销' }],
  [14, { name: '拒签', detail: '收件人拒签快件' }],
  [7, { name: '转投', detail: '快件转给其他快递公司邮寄' }],
  [2, { name: '疑难', detail: '快件存在疑难' }],
  [201, { name: '超时未签收', detail: '快件长时间派件后未签收' }],
  [202, { name: '超时未更新', detail: '快件长时间没有派件或签收' }],
  [203, { name: '拒收', detail: '收件人发起拒收快递,待发货方确认' }],
  [204, { name: '派件异常', detail: '快件派件时遇到异常情况' }],
  [205, { name: '柜或驿站超时未取', detail: '快件在快递柜或者驿站长时间未取' }],
  [206, { name: '无法联系', detail: '无法联系到收件人' }],
  [207, { name: '超区', detail: '超出快递公司的服务区范围' }],
  [208, { name: '滞留', detail: '快件滞留在网点，没有派送' }],
  [209, { name: '破损', detail: '快件破损' }],
  [210, { name: '销单', detail: '寄件人申请撤销寄件' }],
  [8, { name: '清关', detail: '快件清关' }],
  [10, { name: '待清关', detail: '快件等待清关' }],
  [11, { name: '清关中', detail: '快件正在清关流程中' }],
  [12, { name: '已清关', detail: '快件已完成清关流程' }],
  [13, { name: '清关异常', detail: '货物在清关过程中出现异常' }],
])

/** The state of a parcel, by its number. */
export const traceStateInfo = (state: number): TraceState => traceStates.get(state) ?? { name: '未知状态', detail: '无法识别的物流状态' }
